namespace Tirro.EarTraining;

/// <summary>The parts of the ear-training page, one of which is shown.</summary>
internal enum EarTrainingPageEnum
{
    Onboarding,
    Home,
    Exercise,
}

/// <summary>What a session shows.</summary>
internal enum EarTrainingExercisePageState
{
    /// <summary>A question.</summary>
    Active,
    Explainer,
    Results,

    /// <summary>The results, with the choice to repeat the session.</summary>
    RetryConfirmation,
}

/// <summary>The part of the page that is shown, with the contents of the home page and of the session.</summary>
internal sealed record EarTrainingViewModel(
    EarTrainingPageEnum Page, EarTrainingHomePage HomeViewModel, EarTrainingExercisePage ExerciseViewModel);

/// <summary>The home page: the learner's level, which can be a fraction, all topics and the next session.</summary>
internal sealed record EarTrainingHomePage(
    float Level, IReadOnlyList<EarTrainingTopic> Topics, IReadOnlyList<string> NextSessionTopics,
    int NextSessionQuestions, int SessionNumber)
{
    // Half a minute for each question.
    public int NextSessionTimeMinutes => NextSessionQuestions / 2;
}

/// <summary>A topic with the learner's progress from 0 to 1, and the level at which it opens, or
/// <see cref="AlwaysOpen"/>.</summary>
internal sealed record EarTrainingTopic(string Name, float Progress, Colour Color, int LockedUntil)
{
    public const int AlwaysOpen = -1;

    public bool IsLocked => LockedUntil > 0;

    /// <summary>What the learner must reach to unlock the topic, such as "Chords at 80%".</summary>
    public string UnlockCondition { get; init; } = "";
}

/// <summary>A session: explanations, each for a topic, and questions. After the last question it shows the
/// results.</summary>
/// <param name="AutoShowExplainers">The indices of the explanations that are shown before the first question.</param>
/// <param name="ExplainerSlideIndex">The index of the explanation on the screen, or <see cref="None"/>.</param>
/// <param name="CurrentChallengeIndex">The index of the question, or the number of questions after the last.</param>
/// <param name="CurrentExplainerTopic">The topic that the learner has asked about, or "".</param>
internal sealed record EarTrainingExercisePage(
    string Title, IReadOnlyList<Slide> Explainers, IReadOnlyList<int> AutoShowExplainers,
    IReadOnlyList<Flashcard<EarTrainingChallenge>> Flashcards, int ExplainerSlideIndex = EarTrainingExercisePage.None,
    EarTrainingExercisePageState State = EarTrainingExercisePageState.Active, int CurrentChallengeIndex = 0,
    string CurrentExplainerTopic = "")
{
    public const int None = -1;

    public bool IsOver => CurrentChallengeIndex == Flashcards.Count;

    /// <summary>Whether an explanation is shown. If its index is invalid, the questions are shown instead.</summary>
    public bool IsExplaining => ExplainerSlideIndex >= 0 && ExplainerSlideIndex < Explainers.Count && !IsOver;

    public Flashcard<EarTrainingChallenge>? CurrentFlashcard => IsOver ? null : Flashcards[CurrentChallengeIndex];

    /// <summary>The topic of each explanation.</summary>
    public IReadOnlyList<string> ExplainersTopic => [.. Explainers.Select(static slide => slide.Topic)];

    /// <summary>The indices of the explanations to show: those of a topic that the learner has asked about, or else
    /// those that are shown automatically.</summary>
    public IReadOnlyList<int> ShownExplainers => CurrentExplainerTopic.Length == 0 ? AutoShowExplainers
        : [.. ExplainersTopic.Index().Where(slide => slide.Item == CurrentExplainerTopic)
            .Select(static slide => slide.Index)];

    /// <summary>For the log, with the number of cards instead of all their sounds.</summary>
    public override string ToString() =>
        $"Title: {Title}, Explainers: {Explainers.Count}, Flashcards: {Flashcards.Count}, State: {State}, "
        + $"CurrentChallengeIndex: {CurrentChallengeIndex}, ExplainerSlideIndex: {ExplainerSlideIndex}";
}

/// <summary>A page of a topic's explanation.</summary>
internal sealed record Slide(string Topic, EarTrainingExplainer Explainer);
