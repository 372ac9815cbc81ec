#pragma once

#include "game/Prelude.h"

namespace engine {
class Image;
}

namespace game {

struct MPStoreProduct;

// A product or reward as a small icon.
class ProductIcon : public Component {
public:
    std::vector<Ref<Object>> ProductImageTrans;  // by MPStoreProduct::ProductType; a minion's has its face as a child
    Ref<Image> BorderImage;

    virtual void Init(const std::shared_ptr<MPStoreProduct>& product);

    void Describe(Fields& f) override;
};

}  // namespace game
