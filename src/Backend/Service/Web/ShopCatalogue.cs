namespace Backend;

/// <summary>Converts the lists in the shop's file to the structure that GraphQL queries expect.</summary>
internal static class ShopCatalogue
{
    public static JsonNode ToQueryStructure(JsonNode file)
    {
        var products = file["products"];
        return JsonNode.Object(
            ("shop", file["shop"]), ("product", products), ("products", CreateConnection(products.Items)),
            ("collection", JsonNode.Array(file["collections"].Items.Select(collection => JsonNode.Object(
                ("handle", collection["handle"]),
                ("products", CreateConnection(collection["products"].Items.SelectMany(
                    handle => products.Items.Where(product => product["handle"].AsText == handle.AsText)))))))));
    }

    /// <summary>Returns the products that contain every word in their title, model or description. There is no search
    /// syntax.</summary>
    public static JsonNode Search(JsonNode connection, string text)
    {
        var searchWords = text.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
        return CreateConnection(connection["edges"].Items.Select(static edge => edge["node"]).Where(
            product => searchWords.All(word => new[] { "title", "model", "description" }.Any(
                key => product[key].AsText.Contains(word, StringComparison.OrdinalIgnoreCase)))));
    }

    /// <summary>Wraps items as GraphQL queries expect a list: each as the node of an edge, and their number beside
    /// them.</summary>
    private static JsonNode CreateConnection(IEnumerable<JsonNode> nodes)
    {
        var edges = JsonNode.Array(nodes.Select(static node => JsonNode.Object(("node", node))));
        return JsonNode.Object(("totalCount", edges.Count), ("edges", edges));
    }
}
