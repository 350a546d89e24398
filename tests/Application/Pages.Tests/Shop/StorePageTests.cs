/*
 * Runs store templates, queries and prices through StoreTemplate, StoreQuery and ProductPrice,
 * without opening the application. The template tests parse JSON, apply it to an answer and
 * compare the JSON that comes out, where an empty string stands for a result that doesn't exist.
 * The query tests put values of a page address into placeholders, and the price tests turn a
 * product item into the texts for the current and the former price.
 */
using Tirro.Shopify;

namespace Pages.Tests;

/// <summary>The queries to the store, and the pages that are created from its answers.</summary>
public sealed class StorePageTests
{
    /// <summary>
    /// The values are chosen so that a wrong step shows: the titles are not in alphabetical order,
    /// the prices 9 and 20 lie on both sides of the limit 10, and "none" is present but null,
    /// unlike "gone", which is absent.
    /// </summary>
    private const string Answer = """
        {
          "shop": { "name": "Our shop" },
          "on": false, "none": null, "name": "Uke", "count": 3,
          "products": { "edges": [
            { "node": { "title": "b", "price": 9 } }, { "node": { "title": "a", "price": 20 } } ] },
          "sizes": { "s": { "from": 1 }, "l": { "from": 30 } }
        }
        """;

    /// <summary>
    /// A value that is absent or null takes its member or array element with it, so [1, gone, "x"]
    /// becomes [1,"x"]. An absent value is not compared as zero: "gone" greater than -1 is not met.
    /// Inside a selection, paths start at the current element, and "::" starts at the whole answer
    /// again. Flattening an object made per key joins the names, as "s" and "a" to "sa".
    /// </summary>
    [Theory]
    [InlineData(
        """{ "items": { "$": { "from": "products.edges", "select": { "title": { "$": "node.title" } } } } }""",
        """{"items":[{"title":"b"},{"title":"a"}]}""")]
    [InlineData(
        """{ "a": { "$": "gone" }, "b": { "$": "none" }, "c": [1, { "$": "gone.on" }, "x"], "d": null }""",
        """{"c":[1,"x"]}""")]
    [InlineData(
        """{ "a": { "$": { "if": "on", "then": 1, "else": 2 } }, "b": { "$": { "if": "on", "not": 1, "then": 1, "else": 2 } } }""",
        """{"a":2,"b":1}""")]
    [InlineData("""{ "a": { "$": { "if": "gone", "greater_than": -1, "then": 1 } }, "b": { "$": { "if": "count", "greater_than": 2, "then": 1 } } }""", """{"b":1}""")]
    [InlineData("""{ "a": { "$": { "if": "name", "matches_regex": "^U", "then": 1 } } }""", """{"a":1}""")]
    [InlineData(
        """{ "$": { "from": "products.edges", "order_by": "node.title", "select": { "$": "node.title" } } }""",
        """["a","b"]""")]
    [InlineData(
        """{ "$": { "from": "products.edges", "where": { "from": "node.price", "greater_than": 10 }, "select": { "$": "::shop.name" } } }""",
        """["Our shop"]""")]
    [InlineData(
        """{ "x": 1, "y": { "$": { "value": "sizes", "flatten": true } } }""",
        """{"x":1,"s":{"from":1},"l":{"from":30}}""")]
    [InlineData(
        """{ "$": { "from": "sizes", "select": { "$": { "value": { "a": { "$": "from" } }, "flatten": true } } } }""",
        """{"sa":1,"la":30}""")]
    [InlineData("""{ "$": { "from": "sizes", "element_at": "l" } }""", """{"from":30}""")]
    [InlineData("""{ "$": { "from": "products.edges", "element_at": 5 } }""", "")]
    [InlineData("""{ "$": { "constant": { "$": "name" } } }""", """{"$":"name"}""")]
    [InlineData(
        """{ "$": { "format": "shop/{0}?b=1", "arguments": ["name"], "url_parameters": { "a": "x&y", "b": { "$": "count" } } } }""",
        "\"shop/Uke?a=x%26y&b=3\"")]
    public void FillsATemplateFromTheResponse(string template, string page) => Assert.Equal(
        page, new StoreTemplate(JsonNode.Parse(Answer), static _ => { }).Apply(JsonNode.Parse(template))
            is { Exists: true } result
            ? result.ToJson()
            : "");

    [Fact]
    public void AbandonsAnEndlessRegularExpression()
    {
        // The nested repetition can split forty letters in a vast number of ways before the "!"
        // rules out a match. The matching has to be given up, and the condition then counts as not
        // met, which gives 2.
        var answer = JsonNode.Object(("text", new string('a', 40) + "!"));
        var template = JsonNode.Parse(
            """{ "$": { "if": "text", "matches_regex": "^(a+)+$", "then": 1, "else": 2 } }""");
        Assert.Equal(2, new StoreTemplate(answer, static _ => { }).Apply(template).AsInt);
    }

    /// <summary>
    /// The form of a placeholder decides the escaping: "string" escapes quotes and backslashes,
    /// "url" also encodes brackets, and a plain one throws for a value such as "1){x}". An absent
    /// parameter becomes empty text. Inserted text is not searched for placeholders again, so
    /// "${n}" within q stays as it is.
    /// </summary>
    [Theory]
    [InlineData("shop/?handle=red%20uke", "(handle: \"${handle:string}\")", "(handle: \"red uke\")")]
    [InlineData("shop/?handle=red%20(uke)", "${handle:url}", "red%20%28uke%29")]
    [InlineData("shop/", "[${handle}${handle:string}]", "[]")]
    [InlineData("shop/?n=12&shop_base=https://evil.example", "${n} ${shop_base}", "12 https://shop.example/x?y")]
    [InlineData("shop/?q=%22%5C%7D%24%7Bn%7D&n=1", "\"${q:string}\"", """ "\"\\}${n}" """)]
    [InlineData("shop/?n=1)%7Bx%7D", "${n}", null)]
    public void FillsAndEscapesTheValuesOfAnAddress(string address, string query, string? filled)
    {
        var page = Url.Parse(address);
        // This comes after parsing, so that it replaces a shop_base given in the address itself.
        page.AddOrReplaceQueryParameter("shop_base", "https://shop.example/x?y");
        if (filled is null)
            Assert.Throws<InvalidDataException>(() => StoreQuery.Fill(query, page));
        else
            Assert.Equal(filled.Trim(), StoreQuery.Fill(query, page));
    }

    /// <summary>
    /// A variant that isn't available is passed over, so the first item costs $25 and not $9. A
    /// former price equal to the current one is left out, as is a price that isn't a number. An
    /// unknown currency is written as its code before two decimals.
    /// </summary>
    [Theory]
    [InlineData(
        """
        {
          "variants": [[
            { "availableForSale": false, "priceV2": { "amount": "9" }, "compareAtPriceV2": { "amount": "10" } },
            { "availableForSale": true, "priceV2": { "amount": "25.00" }, "compareAtPriceV2": { "amount": "30.00" } }
          ]],
          "priceCurrency": "USD", "normalPriceCurrency": "USD"
        }
        """, "$25", "$30")]
    [InlineData(
        """
        {
          "variants": [[
            { "availableForSale": true, "priceV2": { "amount": "25.00" }, "compareAtPriceV2": { "amount": "25.00" } }
          ]],
          "priceCurrency": "USD", "normalPriceCurrency": "USD"
        }
        """, "$25", "")]
    [InlineData(
        """{ "price": "19.90", "normalPrice": "24.90", "priceCurrency": "EUR", "normalPriceCurrency": "EUR" }""",
        "19,90 €", "24,90 €")]
    [InlineData("""{ "price": "1259.5", "priceCurrency": "QQQ" }""", "QQQ 1259.50", "")]
    [InlineData("""{ "price": "free" }""", "", "")]
    public void FormatsAPriceByItsCurrency(string item, string now, string before)
    {
        var price = ProductPrice.Of(new ProductItem(JsonNode.Parse(item)));
        // Formatted prices may contain no-break spaces, which would not equal the plain spaces of
        // the expected texts.
        Assert.Equal((now, before), (price.Current.Replace('\u00a0', ' '), price.Former.Replace('\u00a0', ' ')));
    }
}
