/*
 * Posts queries to the shop's address and compares the whole answer as text, so the order of
 * fields and the spacing count too. The answers come from shop.json, which is written before the
 * device opens. Queries that can't be read yield a list of errors instead of data.
 */
namespace Backend.Tests;

public class ShopTests : DevicesTest
{
    /// <summary>
    /// The collection lists its products in another order than the shop and names one that doesn't
    /// exist, so its totalCount is 2.
    /// </summary>
    private const string Shop = """
        {
          "products": [
            { "handle": "strap", "title": "Strap", "model": "Woven cotton",
              "price": { "amount": "12.0", "unit": "EUR" } },
            { "handle": "red uke", "title": "Uke", "description": "Says \"hi\" {to} you", "tags": ["a", "b"] },
            { "handle": "tuner", "title": "Tuner", "price": { "amount": "9.5", "unit": "EUR" } } ],
          "collections": [ { "handle": "new", "products": ["tuner", "strap", "gone"] } ]
        }
        """;

    /// <summary>
    /// Unknown fields and products give null, and an alias such as uke names the result. A search
    /// needs all its words, in any case and in different fields: " COTTON strap" finds cotton in
    /// the model and strap in the title. Quoted braces in a search belong to the text, not to the
    /// query's structure.
    /// </summary>
    [Theory]
    [InlineData(
        "query Page($x: Int) { products(first: 1) { edges { node { title price { amount } } } } } # the newest",
        """{"data":{"products":{"edges":[{"node":{"title":"Strap","price":{"amount":"12.0"}}}]}}}""")]
    [InlineData(
        """{ uke: product(handle: "red uke") { title, tags(first: 1) nothing } no: product(handle: "x") { title } }""",
        """{"data":{"uke":{"title":"Uke","tags":["a"],"nothing":null},"no":null}}""")]
    [InlineData(
        """{ collection(handle: "new") { products(first: 9) { totalCount edges { node { handle } } } } }""",
        """{"data":{"collection":{"products":{"totalCount":2,"edges":[{"node":{"handle":"tuner"}},{"node":{"handle":"strap"}}]}}}}""")]
    [InlineData(
        """{ products(query: " COTTON strap") { totalCount edges { node { handle } } } }""",
        """{"data":{"products":{"totalCount":1,"edges":[{"node":{"handle":"strap"}}]}}}""")]
    [InlineData(
        """{ products(query: "\"hi\" {to}") { edges { node { handle } } } }""",
        """{"data":{"products":{"edges":[{"node":{"handle":"red uke"}}]}}}""")]
    [InlineData("{ products { edges }", """{"errors":[{"message":"The query ends too early."}]}""")]
    [InlineData("{ products(first: x) { edges } }", """{"errors":[{"message":"\"x\" is no number of items."}]}""")]
    [InlineData("no query", """{"errors":[{"message":"Unexpected \"no\" at word 1 of the query."}]}""")]
    public async Task AnswersQueries(string query, string expected)
    {
        Directory.CreateDirectory(Path.Combine(Folder, "content"));
        File.WriteAllText(Path.Combine(Folder, "content", "shop.json"), Shop);
        using var client = Open("a").Web.CreateClient();
        var answer = await client.PostAsync("https://shop.tirro.example/graphql", new StringContent(query));
        Assert.Equal(expected, await answer.Content.ReadAsStringAsync());
    }
}
