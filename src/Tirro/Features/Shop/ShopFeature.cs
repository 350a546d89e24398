/*
 * Sets up the shop as a feature with two pages, the product list and a single product. Both read
 * from one `ShopifyAssetProvider`, which answers the listed documents from the store and takes
 * other assets from the packaged content.
 */
using Backend;
using Modules.Init;
using Orvo.Remoting.Storage;
using Tirro.Shell;

namespace Tirro.Shopify;

/// <summary>The shop's pages. Products are sold on the store's website.</summary>
internal static class ShopFeature
{
    /// <summary>The maximum size of the cached pictures: 20 MB.</summary>
    private const int MaxPictureCacheBytes = 20 << 20;

    public static Feature Create(Configuration configuration)
    {
        // Each query's first value must equal a document path that `ShopPage` loads, since the
        // provider compares them exactly. Products and search differ in their query but share a
        // template.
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
                Name = "shop", UriPrefix = "", CacheByteSizeLimit = MaxPictureCacheBytes,
            },
        };
        // Both builders capture the same `store`, so the pages share its pictures and its list of
        // downloadable URLs.
        return new()
        {
            Pages =
            [
                new(ShopPage.PageUrl, "Shop", () => ShopPage.BuildProductList(store)) { MenuIcon = "bag" },
                new(ShopPage.PageUrl + "/product", "Product", () => ShopPage.BuildProduct(store)),
            ],
        };
    }
}
