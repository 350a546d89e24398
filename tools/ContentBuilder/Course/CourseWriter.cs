using ContentBuilder.Ears;
using Orvo.Core;
using Tirro.EarTraining;

namespace ContentBuilder.Course;

/// Composes the course of ear training. The same dice each time, so that a learner's cards stay what they were.
internal static class CourseWriter
{
    private const int Seed = 16;

    /// Of the topics, in their order and again from the first.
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
                Recordings.All.Select(static recording => recording.Bank.ToJson()).ToJsonArray().ToJson());
            CourseV3 course = new(Banks, CourseWords.Texts, new Random(Seed));
            var topics = course.GetTopics().Values.Select(static (topic, i) =>
                new DocumentTopic(topic, Colour.Parse(Colours[i % Colours.Length])));
            yield return ("pages/ears/course.json", CourseDocument.Write(topics).ToJson());
            yield return ("pages/ears/onboarding.json",
                course.GetOnboarding().Select(static page => page.ToJson()).ToJsonArray().ToJson());
        }
    }
}
