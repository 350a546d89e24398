/*
 * Checks how PathFilters.Apply links the modules of a learning path. The same four items are
 * placed directly on a page and inside a row, and both lists must get the same result.
 */
using Tirro.Learning;

namespace Learning.Tests.Learning;

/// What a document becomes before its cards are drawn.
public sealed class PathFilterTests : StageTest
{
    [Fact]
    public void Each_module_knows_the_one_before_it_also_within_a_card()
    {
        const string modules = """
            { "type": "learn_module", "module": "a", "lessons": 6 }, { "type": "learn_module", "module": "b" },
            { "type": "learn_diploma" }, { "type": "learn_module", "module": "d" }
            """;
        var page = PathFilters.Apply(JsonNode.Parse(
            $$"""{ "content": [{{modules}}, { "type": "learn_module_row", "content": [{{modules}}] }] }"""));
        // Index 4 is the row, after the four items placed directly on the page.
        foreach (var list in new[] { page, page["content"][4] })
        {
            var items = list["content"].Items.Take(4).ToArray();
            Assert.Equal([false, true, true, true], items.Select(static item => item["soft_lock"].AsBool));
            // The diploma gets no previous module and is passed over: "d" follows "b".
            Assert.Equal(["", "a", "", "b"], items.Select(static item => item["previous_module"].AsText));
            Assert.Equal(6, items[1]["previous_module_lessons"].AsInt);
        }

        Assert.True(page["content"][4].Has("card_offset_left"));
    }
}
