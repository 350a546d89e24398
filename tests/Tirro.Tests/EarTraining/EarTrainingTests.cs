/*
 * Plays an ear training session from the welcome pages through nine questions to the results, a
 * retry and the way home, saving a picture at each stage. The pictures in /tmp/ears are its
 * result, to be looked at by a person; clicks and steps alternate so that each page has settled
 * before it is drawn.
 */
using Tirro.EarTraining;
using Tirro.Model;

namespace Tirro.Tests.EarTraining;

/// Ear training as a learner meets it.
public sealed class EarTrainingTests : ApplicationTest
{
    private EarTrainingExercisePageView Session =>
        Host.Find("Ear training").GetBelow<EarTrainingExercisePageView>(withInactive: true)!;

    private EarTrainingProgress Learner => CoreModelLocator.CoreModel.Value.EarTrainingProgress;

    [Fact]
    public void Look()
    {
        Open("eartraining/");
        // If the session doesn't appear, saves the screen and prints the last 25 log entries, at
        // most eight lines of each, before the exception goes on.
        try { Host.WaitUntil(() => Session.HasModel && Session.Value is not null, 4); } catch { Save("0"); foreach (var l in Host.Log.TakeLast(25)) Console.WriteLine(string.Join("\n", $"{l}".Split("\n").Take(8))); throw; }
        Host.Step(60);
        Save("1-welcome");
        Host.Click("Next exercise"); Host.Step(60); Save("2-welcome");
        Host.Click("Next exercise"); Host.Step(60); Save("3-welcome");
        Host.Click("Next exercise"); Host.Step(60); Save("4-explainer");
        Host.Click("Next exercise"); Host.Step(60); Save("5-question");
        for (var i = 0; i < 9; i++)
        {
            // Read anew in each round, as the flashcard changes with "Next exercise".
            var challenge = Session.Value!.CurrentFlashcard!.Challenge;
            // The fourth question is answered wrongly on purpose, so pictures 0 and 3 show a right
            // and a wrong answer.
            Host.Click(i == 3 ? challenge.Options.First(o => o != challenge.CorrectAnswer[0]) : challenge.CorrectAnswer[0]); Host.Step(40); if (i is 0 or 3) Save($"6-answer-{i}");
            Host.Click("Next exercise"); Host.Step(40);
        }
        Save("7-results");
        Host.Click("Try again"); Host.Step(40); Save("8-retry");
        Host.Click("Try again"); Host.Step(40);
        Host.Click("End Session"); Host.Step(40); Save("9-home");
        Host.Step(100); Save("9-home-b");Host.Step(100); Save("9-home-c");Host.Step(100); Save("9-home-d");
        void Save(string name) => File.WriteAllBytes($"/tmp/ears/{name}.png", Host.Png());
    }
}
