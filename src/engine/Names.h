#pragma once

// The engine's types by name, for headers that hold references to them. Sources include what they use.

namespace engine {

struct Pixels;

class AudioClip;
class AudioSource;
class ContentHandle;
class DateTime;

class Agent;
class Body;
class BoxCollider;
class CapsuleCollider;
class Collider;
class NavigationObstacle;
class SphereCollider;

class Animator;
class BehaviourTree;
class ClipPlayer;
class Sequence;

class Camera;
class GroundPreview;
class Light;
class Line;
class Material;
class Part;
class Particles;
class Picture;
class Renderer;
class Trail;
class WorldPicture;

class Button;
class Canvas;
class Container;
class Dropdown;
class Group;
class Image;
class Joystick;
class List;
class Rect;
class ScrollView;
class Text;
class TextField;
class Toggle;
class VideoPlayer;
class Widget;

}  // namespace engine
