using ContentBuilder.Ears;
using Orvo.Core;
using Tirro.EarTraining;

namespace ContentBuilder.Course;

/// <summary>Writes the course of the ear training. The random numbers are always the same, so that a learner's cards
/// don't change.</summary>
internal static class CourseWriter
{
    private const int Seed = 16;

    /// <summary>The colours of the topics, used in turn.</summary>
    private static readonly string[] Colours = ["#2C69AF", "#BF4325", "#7347B0", "#1A7A70", "#8A5300", "#A32E58"];

    private static readonly CourseBanks Banks = new()
    {
        Bass = Recordings.Bass.Bank, Uke = Recordings.Ukulele.Bank, Percussion = Recordings.Percussion.Bank,
        Piano = Recordings.Piano.Bank, BasicMelody = Recordings.Melody.Bank,
    };

    public static IEnumerable<(string Path, string Text)> Documents
    {
        get
        {
            yield return ("pages/ears/samplers.json",
                Recordings.All.Select(static recording => LayoutOf(recording.Bank)).ToJsonArray().ToJson());
            CourseV3 course = new(Banks, CourseWords.Texts, new Random(Seed));
            var topics = course.GetTopics().Values.Select(static (topic, i) =>
                new DocumentTopic(topic, Colour.Parse(Colours[i % Colours.Length])));
            yield return ("pages/ears/course.json", CourseDocument.ExportCourse(topics).ToJson());
            yield return ("pages/ears/onboarding.json",
                course.GetOnboarding().Select(static page => page.ToJson()).ToJsonArray().ToJson());
        }
    }

    /// <summary>Returns the slices of a recording. Those of the ukulele also get the names of their chords, such as
    /// "F#m", for pages that play a single chord.</summary>
    private static JsonNode LayoutOf(SampleBank bank)
    {
        var layout = bank.ToJson();
        if (bank != Banks.Uke)
            return layout;
        foreach (var chroma in Enumerable.Range(0, 12))
        {
            foreach (var name in new[] { Scale.Note(chroma, useSharps: true), Scale.Note(chroma, useSharps: false) })
            {
                layout["slices"][name] = layout["slices"][$"major_60_{chroma}"];
                layout["slices"][name + "m"] = layout["slices"][$"minor_60_{chroma}"];
            }
        }

        return layout;
    }
}
