using ContentBuilder.Documents;

namespace ContentBuilder.Tests;

/// <summary>The authored lessons, as a learner meets them one after the other.</summary>
public sealed class PathTests
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void NothingIsAskedForBeforeItWasTaught(bool isBaritone)
    {
        var path = Written.Lessons.Modules.Where(module => module.Unit.IsBaritone == isBaritone).ToArray();
        Assert.NotEmpty(path);
        HashSet<string> known = [];
        foreach (var module in path)
            foreach (var lesson in module.Lessons)
            {
                foreach (var taught in new[] { lesson.TaughtChord, lesson.TaughtPattern }.OfType<string>())
                    Assert.True(known.Add(taught), $"{module.PlaceOf(lesson)} teaches {taught} again.");
                if (lesson.Kind is LessonKind.Chord or LessonKind.Minute or LessonKind.Quiz or LessonKind.Strum
                    or LessonKind.Tempo)
                    foreach (var word in lesson.Practised.Split(' ', ',')
                        .Where(static word => word is not ("" or ['@', ..])))
                        Assert.True(known.Contains(word.TrimStart('+')), $"{module.PlaceOf(lesson)} asks for {word}.");
            }
    }

    [Fact]
    public void EveryPageListsLessonsThatExistAndLeadsToAPageThatDoes()
    {
        var documents = Written.Lessons.Documents
            .ToDictionary(static file => file.Path, static file => JsonNode.Parse(file.Text));
        var lessons = documents["pages/activity_nodes.json"];
        foreach (var (_, page) in documents.Where(static file => file.Key.StartsWith("pages/learn/")))
        {
            var items = page["content"].Items.ToArray();
            Assert.All(items.Where(static item => item["type"].AsText == "learn_new"),
                item => Assert.True(lessons.Has(item["data_link"].AsText)));
            var ways = items.Where(static item => item["type"].AsText == "learn_module")
                .Select(static item => item["link"])
                .Append(page["content_tracking"]["collection_popup"]["continue_link"]).Where(static way => way.Exists);
            if (!page["remove_soft_lock"].AsBool)
                Assert.NotEmpty(ways);
            Assert.All(ways.Select(static way => way.AsText.Split('?')[0]),
                way => Assert.True(way == "learn/" || documents.ContainsKey("pages/" + way), way));
        }
    }

    [Theory]
    [InlineData("1.2 tune | Tune | | 1", "Lesson 1.1 is missing")]
    [InlineData("1.1 song | | 999 | 1", "no song 999")]
    [InlineData("1.1 dance | Dance | | 1", "dance")]
    public void AMistakeIsToldWithItsPlace(string lesson, string message)
    {
        var error = Assert.Throws<FormatException>(() => LessonReader.Read(
            $"unit: A\nid: a\n\nmodule: First\nicon: star\ncan: Play\npraise: Good.\n{lesson}\n", []));
        Assert.Contains("module: First", error.Message);
        Assert.Contains(message, error.Message);
    }

    [Theory]
    [InlineData("""{ "type": "way", "title": "Tune your ukulele" }""", 0)]
    [InlineData("""{ "type": "way", "title": "Tune your ukulele before you play" }""", 1)]
    [InlineData("""{ "lesson_number": 1, "title": "First song with C and Am" }""", 0)]
    [InlineData("""{ "lesson_number": 1, "title": "Your first song with C and Am and some friends" }""", 2)]
    public void TitlesThatAreTooLongForTheirCardsAreTold(string item, int faults)
    {
        var tokens = System.Text.Json.Nodes.JsonNode.Parse(
            File.ReadAllText(Path.Combine(Written.Folder, "style", "tokens.json")));
        CardTexts texts = new(tokens ?? throw new FormatException());
        Assert.Equal(faults, texts.FindTooLong(
            System.Text.Json.Nodes.JsonNode.Parse(item)?.AsObject() ?? []).Count());
    }
}
