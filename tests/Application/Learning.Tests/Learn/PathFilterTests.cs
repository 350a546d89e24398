/*
 * Checks the fields that PathFilters.Apply writes into a page's JSON before cards are made from
 * it, and how PathBackgroundSections divides the background among the cards. The application is
 * opened first in each test, because the locks depend on the learner's skips and place in the core
 * model. Small inline documents cover the rules, and the packaged module_1_2 covers the lessons of
 * a skipped module.
 */
using Tirro.Learn;

namespace Learning.Tests;

/// <summary>How a document is prepared before its cards are created.</summary>
public sealed class PathFilterTests : ApplicationTest
{
    [Fact]
    public void AddsThePreviousModuleToEachModule()
    {
        Open();
        const string modules = """
            { "type": "learn_module", "module": "a", "lessons": 6 }, { "type": "learn_module", "module": "b" },
            { "type": "learn_diploma" }, { "type": "learn_module", "module": "d" }
            """;
        // The same four cards appear twice, at the top level and inside a row at index 4. The
        // filter must treat the row as a list of its own, starting again without a previous
        // module.
        var page = PathFilters.Apply(JsonNode.Parse(
            $$"""{ "content": [{{modules}}, { "type": "learn_module_row", "content": [{{modules}}] }] }"""));
        foreach (var list in new[] { page, page["content"][4] })
        {
            // Leaves out the row itself, which is the fifth item of the top level.
            var items = list["content"].Items.Take(4).ToArray();
            Assert.Equal([false, true, true, true], items.Select(static item => item["soft_lock"].AsBool));
            // The diploma gets no previous module and does not count as one either, so "d" follows
            // "b". The first module has none and is the only card without a soft lock.
            Assert.Equal(["", "a", "", "b"], items.Select(static item => item["previous_module"].AsText));
            Assert.Equal(6, items[1]["previous_module_lessons"].AsInt);
        }

        Assert.True(page["content"][4].Has("card_offset_left"));
    }

    /// <summary>They stay so for a learner who goes back.</summary>
    [Fact]
    public void SkippedModulesAreUnlocked()
    {
        // The skip leads to module 3 and the learner then goes back to 1. Modules 1 to 3 must stay
        // open and only the fourth be locked, so the locks follow the skip and not the current
        // place.
        Open("learn/", static model => model with
        {
            ContentVisits = model.ContentVisits.WithSkip("standard", 3).WithPlace("standard", 1),
        });
        var page = PathFilters.Apply(JsonNode.Parse(
            """
            { "content": [{ "type": "learn_module", "link": "a" }, { "type": "learn_module", "link": "b" },
                { "type": "learn_module", "link": "c" }, { "type": "learn_module", "link": "d" }] }
            """));
        Assert.Equal(
            [false, false, false, true], page["content"].Items.Select(static item => item["soft_lock"].AsBool));
    }

    [Theory]
    [InlineData(2, 5, "It opens once all lessons are done.", "See the whole path")]
    [InlineData(3, 0, "It is open for you already.", "On to Module 3")]
    public void TheLessonsOfASkippedModuleAreOpenAndLeadOn(int firstModule, int locked, string text, string button)
    {
        // A skip to module 2 makes module_1_2 the learner's own, where five lessons wait for
        // earlier ones. A skip to module 3 passes over it, so nothing is locked and the last card
        // leads on to Module 3.
        Open("learn/", model => model with
        {
            ContentVisits = model.ContentVisits.WithSkip("standard", firstModule),
        });
        Host.WaitFor("LearnCard_Module");
        var file = Path.Combine(Folders.Packaged, "pages", "learn", "module_1_2.json");
        var document = JsonNode.Parse(File.ReadAllText(file));
        // The document is read from disk, so the test itself notes the page it belongs to.
        document["fetched_from"] = "learn/module_1_2.json";
        var items = PathFilters.Apply(document)["content"].Items.ToArray();
        Assert.Equal(locked, items.Count(static item => item["soft_lock"].AsBool));
        Assert.Equal((text, button), (items[^1]["subtitle"].AsText, items[^1]["buttonText"].AsText));
    }

    /// <summary>Each end has two parts, the first card three and the second one.</summary>
    [Fact]
    public void CardsShareTheBackgroundByTheirWeights()
    {
        Open();
        var page = JsonNode.Parse(
            """
            { "gradient_background": true, "content": [
                { "type": "learn_new", "color_type": "play", "gradient_weight": 3 },
                { "type": "learn_new", "color_type": "tune" }] }
            """);
        // The weights are 2 + 3 + 1 + 2 = 8 parts of a height of 800, so 100 each. The sections
        // begin at 0, 200, 500 and 600.
        Assert.Equal(
            [0, 200, 500, 600], PathBackgroundSections.Of(page, static _ => 0, 800).Select(static part => part.BeginsAt));
    }
}
