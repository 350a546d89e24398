/*
 * Checks the learning path from both ends: the documents made from the packaged lessons link only
 * to what exists, and LessonReader explains mistakes in small made-up texts. The packaged
 * documents come from TestContent. The made-up texts are read with the PathWords of the same
 * content, so the expected messages name its real songs, jams and patterns. A last test measures
 * titles against the style tokens.
 */
using System.Text.RegularExpressions;
using ContentBuilder.Documents;

namespace ContentBuilder.Tests;

/// <summary>The packaged lessons, in their order.</summary>
public sealed class PathTests
{
    [Fact]
    public void LessonsAndLinksOfEveryPageExist()
    {
        // All documents are parsed once and keyed by path, so that checking a link is a lookup.
        var documents = TestContent.Lessons.Documents
            .ToDictionary(static file => file.Path, static file => JsonNode.Parse(file.Text));
        var lessons = documents["pages/activity_nodes.json"];
        foreach (var (_, page) in documents.Where(static file => file.Key.StartsWith("pages/learn/")))
        {
            var items = page["content"].Items.ToArray();
            Assert.All(items.Where(static item => item["type"].AsText == "learn_new"),
                item => Assert.True(lessons.Has(item["data_link"].AsText)));
            // Both kinds of links are gathered: those of the modules in the page, and the one in
            // its popup. A page without the popup yields a missing node there, which the last step
            // drops.
            var links = items.Where(static item => item["type"].AsText == "learn_module")
                .Select(static item => item["link"])
                .Append(page["content_tracking"]["collection_popup"]["continue_link"]).Where(static way => way.Exists);
            // A missing flag reads as false, so a page must lead somewhere unless it says
            // explicitly that it removes the lock.
            if (!page["remove_soft_lock"].AsBool)
                Assert.NotEmpty(links);
            // The part after the question mark is no part of the path: "learn/a?b=1" is looked up
            // as "pages/learn/a". The address "learn/" is accepted without a document of that
            // name.
            Assert.All(links.Select(static way => way.AsText.Split('?')[0]),
                way => Assert.True(way == "learn/" || documents.ContainsKey("pages/" + way), way));
        }
    }

    [Theory]
    [InlineData("1.2 tune | Tune | | 1", "line 9: .*lesson 1.1 is missing")]
    [InlineData("1.1 tune | Tune | | 1\n1.1 tune | Again | | 1", "line 9: .*next free number")]
    [InlineData("2.1 tune | Tune | | 1", "line 8: .*1.1, 1.2")]
    [InlineData("1.1 tune | Tune | 1", "line 8: .*neither a lesson, such as")]
    [InlineData("tip: Play", "line 8: .*Facts are .*praise")]
    [InlineData("icon: unicorn", "line 8: There is no icon 'unicorn'.*star")]
    [InlineData("1.1 tune | Tune | | short", "line 8: 'short' are no minutes")]
    [InlineData("1.1 song | | 999 | 1", "line 8: There is no song '999'.*101")]
    [InlineData("1.1 jam | Jam | On the moon | 1", "line 8: There is no jam 'On the moon'.*On the porch")]
    [InlineData("1.1 dance | Dance | | 1", "line 8: There is no kind of lesson 'dance'.*video")]
    [InlineData("1.1 video | Meet C | C | 1", "line 8: .*\\+C")]
    [InlineData("1.1 chord | C | C C | 1", "line 8: No lesson above teaches C")]
    [InlineData("1.1 song | | 105 | 1", "line 8: No lesson above teaches (C|Am)")]
    [InlineData("1.1 jam | Jam | On the porch | 1", "line 8: No lesson above teaches C")]
    [InlineData("1.1 video | C | +C | 1\n1.2 chord | C | +C | 1", "line 9: Lesson 1.1 teaches C already")]
    [InlineData("1.1 chord | H | +H | 1", "line 8: No chord is called H")]
    [InlineData("1.1 strum | Down | 4-1 C | 1", "line 8: .*such as 8-2 @60 C")]
    [InlineData("1.1 strum | Down | +9-9 @60 C | 1", "line 8: There is no pattern '9-9'.*4-1")]
    [InlineData("1.1 minute | C | +C | 1", "line 8: .*two chords")]
    [InlineData("1.1 chord | C | , | 1", "line 8: .*such as C Am")]
    [InlineData("1.1 chord | H | +C , +H | 1", "line 8: No chord is called H")]
    public void ExplainsAMistakeWithItsLine(string lesson, string message)
    {
        var text = $"unit: A\nid: a\n\nmodule: First\nicon: star\ncan: Play\npraise: Good.\n{lesson}\n";
        Assert.Matches("^lessons.txt, " + message, Assert.Throws<FormatException>(
            () => LessonReader.Read(text, PathWords.Read(TestContent.Folder, TestContent.Songs.Scores))).Message);
    }

    [Fact]
    public void SpacesAndCommasTooManyChangeNothing()
    {
        // The third field of each lesson gets wider commas and one comma too many at its end. For
        // example, "1.1 chord | C | C Am | 1" becomes "1.1 chord | C | C Am  ,| 1". The first
        // group is greedy but must leave one bar for the last group, so the middle group is the
        // field before the minutes.
        var text = File.ReadAllText(Path.Combine(TestContent.Folder, "path", "lessons.txt"));
        var untidy = Regex.Replace(
            text, @"^(\S+ \S+ \|.*\|)(.*)(\|.*)$",
            static lesson => $"{lesson.Groups[1]}{lesson.Groups[2].Value.Replace(",", "  , ")} ,{lesson.Groups[3]}",
            RegexOptions.Multiline);
        // If the pattern matched no line, the comparison below would succeed without testing
        // anything.
        Assert.NotEqual(text, untidy);
        Assert.Equal(
            TestContent.Lessons.Documents,
            LessonReader.Read(untidy, PathWords.Read(TestContent.Folder, TestContent.Songs.Scores)).Documents);
    }

    /// <summary>
    /// The last case expects two faults from one item, so the number counts findings and not items.
    /// </summary>
    [Theory]
    [InlineData("""{ "type": "way", "title": "Tune your ukulele" }""", 0)]
    [InlineData("""{ "type": "way", "title": "Tune your ukulele before you play" }""", 1)]
    [InlineData("""{ "lesson_number": 1, "title": "First song with C and Am" }""", 0)]
    [InlineData("""{ "lesson_number": 1, "title": "Your first song with C and Am and some friends" }""", 2)]
    public void FindsTitlesTooLongForTheirCards(string item, int faults)
    {
        var tokens = System.Text.Json.Nodes.JsonNode.Parse(
            File.ReadAllText(Path.Combine(TestContent.Folder, "style", "tokens.json")));
        CardTexts texts = new(tokens ?? throw new FormatException());
        Assert.Equal(faults, texts.FindTooLong(
            System.Text.Json.Nodes.JsonNode.Parse(item)?.AsObject() ?? []).Count());
    }
}
