/*
 * Runs the ear training installer on courses built in memory, inside the started application. Both
 * tests call Open first, load a scene with a canvas and the installer's object, and step the host
 * so that the views exist before they are searched. The first completes one card and goes home;
 * the second listens to the chords of a single card.
 */
using Orvo.Remoting;
using Tirro.EarTraining;

namespace Spare.Tests;

/// <summary>Opens any course in a scene of its own.</summary>
public sealed class EarInstallerTests : ApplicationTest
{
    /// <summary>
    /// With five cards per topic, two topics offer 10 cards and twelve offer 60, yet the sessions
    /// hold 8 and 9.
    /// </summary>
    [Theory]
    [InlineData(2, 8)]
    [InlineData(12, 9)]
    public void ASessionStartsWithTheFirstCardsOfEachTopic(int topics, int questions)
    {
        Open();
        EarTrainingInstaller installer = new(new UrlPrefixAssetProvider(""))
        {
            Course = [.. Enumerable.Range(0, topics).Select(Topic)],
        };
        Host.Stage.Scenes.Load("Any course", new SceneObject("Screen") { new Canvas(), installer.Object });
        Host.Step(10);
        var session = installer.Object.GetBelow<EarTrainingExercisePageView>(withInactive: true)!;
        Assert.Equal(questions, session.Value!.Flashcards.Count);

        // This is one of the five cards of Topic 0, hence the mastery of 1 / 5 = 0.2 below. Going
        // home records that card alone and puts the next session into the same view.
        session.Value.Flashcards[0].Update(complete: true);
        installer.GoHome();
        Host.Step(10);
        Assert.Equal("Ear Training #2", session.Value.Title);
        Assert.Equal(0.2f, installer.GetTopicMastery("Topic 0"));
        Assert.Single(installer.Progress.Value.Flashcards);
    }

    /// <summary>Taps every chord, and checks its sound.</summary>
    [Fact]
    public void PlaysTheChordsOfAListeningCard()
    {
        Open("eartraining/");
        // The ukulele's samples have to be there before a chord is pressed, so the card is shown
        // only afterwards.
        Host.WaitUntil(static () => SliceSampler.Get("ukulele") is not null);
        RouterSingleton.PushUrl("home/");
        FlashcardPool<EarTrainingChallenge> pool = new("Chords");
        pool.AddFlashcard(new(
            new("0", ["C", "F#m"], ["C", "F#m"], [], [], "Listen to every chord",
            EarTrainingChallengeType.Listen, null),
            "0", "", ""));
        EarTrainingInstaller installer = new(new UrlPrefixAssetProvider(""))
        {
            Course = [new CourseTopic(pool.Name, pool, [])],
        };
        Host.Stage.Scenes.Load("Chords", new SceneObject("Screen") { new Canvas(), installer.Object });
        Host.Step(10);
        installer.StartSession();
        Host.Step();
        // There is nothing to repeat.
        Assert.DoesNotContain(
            installer.Object.GetAllBelow<Button>(), static button => button.Object.Name is "Hear again" or "volume");
        Host.SetOutputRunning(true);
        foreach (var chord in new[] { "C", "F#m" })
        {
            installer.Object.GetAllBelow<Button>().First(button => button.Object.Name == chord).Press();
            // Emptied after each press, so that samples collected for C cannot pass the check for
            // F#m.
            Host.PlayedSamples = [];
            Host.StepUntil(() => Host.PlayedSamples.Any(static sample => Math.Abs(sample) > 0.02f));
        }

        Assert.True(installer.Object.GetBelow<EarTrainingListenView>()!.Value!.IsCorrect);
    }

    private static CourseTopic Topic(int number)
    {
        FlashcardPool<EarTrainingChallenge> pool = new($"Topic {number}");
        for (var i = 0; i < 5; i++)
        {
            pool.AddFlashcard(new(
                new($"{number}:{i}", ["Up", "Down"], ["Up"], [], [], "", EarTrainingChallengeType.Quiz, null),
                $"{number}:{i}", "", ""));
        }

        return new(pool.Name, pool, []);
    }
}
