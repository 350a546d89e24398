using Orvo.Core.Extensions;
using Orvo.Remoting.Analytics;
using Tirro.Model;

namespace Tirro.EarTraining;

using Orvo.Core;

/// <summary>Reports an answer: the question, and the learner's results with it so far.</summary>
internal sealed class EarTrainingCardEvent : ITypedEvent
{
    public string? Identifier;
    public int Repetitions;
    public int Views;
    public bool Completed;
}

/// <summary>Reports the learner's progress in a topic, from 0 to 1.</summary>
internal sealed class EarTrainingProgressEvent : ITypedEvent
{
    public string? Lesson;
    public string? EventLabel;
    public float Value;

    /// <summary>Always 0.</summary>
    public int Session;
}

/// <summary>Reports the learner's totals over all sessions. The value is the level.</summary>
internal sealed class EarTrainingSessionEvent : ITypedEvent
{
    public int Session;
    public int Viewed;
    public int CompletedOnce;
    public int Views;
    public int Reps;
    public float Value;
}

/// <summary>Reports what the learner does on the ear-training page.</summary>
internal sealed class EarTrainingAnalytics(IObservable<EarTrainingExercisePage?> page) : LifecycleBehaviour
{
    /// <summary>The progress that was reported last.</summary>
    private IAssocable<string, EarTrainingTopicProgressData> _lastReported =
        new PersistentTrie<string, EarTrainingTopicProgressData>();

    public static void TrackAnalytics(Flashcard<EarTrainingChallenge> card) => Analytics.Track(new EarTrainingCardEvent
    {
        Identifier = card.ID, Repetitions = card.Repetitions, Views = card.Views, Completed = card.Completed,
    });

    protected override void StartStep()
    {
        var progress = CoreModelLocator.CoreModel.CursorEarTrainingProgress();
        SubscribeWhileEnabled(
            page.Cursor(static shown => (shown?.Title, shown?.State ?? default, shown?.CurrentChallengeIndex ?? 0))
                .Zip(progress.Cursor(static learner => learner.SessionCount)),
            ReportStep);
        SubscribeWhileEnabled(progress.Cursor(static learner => learner.Progress), ReportTopics);
        SubscribeWhileEnabled(progress.Cursor(Totals.Of), ReportTotals);
    }

    private static void ReportStep(
        ((string? Title, EarTrainingExercisePageState State, int Challenge) Page, int Session) step) =>
        Analytics.Track(new SelectEvent
        {
            EventLabel = step.Page.Title, StepId = $"{step.Session}/{step.Page.Challenge}",
            ActivitySubtype = "ear_training/" + step.Page.State.ToString().ToSnakeCase(),
        });

    private static void ReportTotals(Totals totals)
    {
        if (totals != default)
        {
            Analytics.Track(new EarTrainingSessionEvent
            {
                Session = totals.Sessions, Viewed = totals.Viewed, CompletedOnce = totals.Completed,
                Views = totals.Views, Reps = totals.Repetitions, Value = totals.Level,
            });
        }
    }

    private void ReportTopics(IAssocable<string, EarTrainingTopicProgressData> topics)
    {
        foreach (var (topic, change) in topics.Changes(_lastReported))
        {
            if (change is not null)
            {
                Analytics.Track(new EarTrainingProgressEvent
                {
                    Lesson = topic, EventLabel = change.Value.Name, Value = change.Value.Progress,
                });
            }
        }

        _lastReported = topics;
    }

    /// <summary>What the learner has done in all sessions together.</summary>
    private readonly record struct Totals(
        float Level, int Sessions, int Viewed, int Completed, int Views, int Repetitions)
    {
        public static Totals Of(EarTrainingProgress learner)
        {
            var cards = learner.Flashcards.Values;
            return new(
                learner.Level, learner.SessionCount, cards.Count(static card => card.Views > 0),
                cards.Count(static card => card.Completed), cards.Sum(static card => card.Views),
                cards.Sum(static card => card.Repetitions));
        }
    }
}
