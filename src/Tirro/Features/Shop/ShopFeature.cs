using Backend;
using Modules.Init;
using Orvo.Remoting.Storage;
using Tirro.Shell;

namespace Tirro.Shopify;

/// <summary>The shop's pages. Products are sold on the store's website.</summary>
internal static class ShopFeature
{
    /// <summary>The maximum size of the cached pictures: 20 MB.</summary>
    private const int MaxCachedPictures = 20 << 20;

    public static Feature Of(Configuration configuration)
    {
        ShopifyAssetProvider store = new()
        {
            StorefrontApiUrl = $"https://{CloudHosts.Shop}/graphql", ShopBaseUrl = Deployment.ShopPage,
            Queries =
            [
                new("shop/products.json", "shop/products.graphql", "shop/products-template.json"),
                new("shop/search.json", "shop/search.graphql", "shop/products-template.json"),
                new("shop/product.json", "shop/product.graphql", "shop/product-template.json"),
            ],
            StaticAssets = configuration.Content.ContentAssets,
            ShopifyAssets = new OfflineAssetProviderObject
            {
                Name = "shop", UriPrefix = "", CacheByteSizeLimit = MaxCachedPictures,
            },
        };
        return new()
        {
            Pages =
            [
                new(ShopPage.Address, "Shop", () => ShopPage.BuildProductList(store)) { MenuIcon = "bag" },
                new(ShopPage.Address + "/product", "Product", () => ShopPage.BuildProduct(store)),
            ],
        };
    }
}
