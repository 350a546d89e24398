namespace Tirro.EarTraining;

internal enum EarTrainingPageEnum
{
    Onboarding,
    Home,
    Exercise,
}

internal enum EarTrainingExercisePageState
{
    Active,
    Explainer,
    Results,
    RetryConfirmation,
}

/// <summary>What the page of ear training shows.</summary>
internal sealed record EarTrainingViewModel(
    EarTrainingPageEnum Page, EarTrainingHomePage HomeViewModel, EarTrainingExercisePage ExerciseViewModel);

/// <summary>How far the learner is, and what comes next. A level has a fraction.</summary>
internal sealed record EarTrainingHomePage(
    float Level, IReadOnlyList<EarTrainingTopic> Topics, IReadOnlyList<string> NextSessionTopics,
    int NextSessionQuestions, int SessionNumber)
{
    public int NextSessionTimeMinutes => NextSessionQuestions / 2;
}

/// <summary>Progress is from 0 to 1. An open topic is locked until no level.</summary>
internal sealed record EarTrainingTopic(string Name, float Progress, Colour Color, int LockedUntil)
{
    public const int Open = -1;

    public bool IsLocked => LockedUntil > 0;

    /// <summary>What opens it.</summary>
    public string Key { get; init; } = "";
}

/// <summary>A session: pages that explain, each for its topic, and questions. Beyond the last question are the
/// results.</summary>
internal sealed record EarTrainingExercisePage(
    string Title, IReadOnlyList<Slide> Explainers, IReadOnlyList<int> AutoShowExplainers,
    IReadOnlyList<Flashcard<EarTrainingChallenge>> Flashcards, int ExplainerSlideIndex = EarTrainingExercisePage.None,
    EarTrainingExercisePageState State = EarTrainingExercisePageState.Active, int CurrentChallengeIndex = 0,
    string CurrentExplainerTopic = "")
{
    public const int None = -1;

    public bool IsOver => CurrentChallengeIndex == Flashcards.Count;

    /// <summary>A page that isn't there explains nothing, and the questions begin.</summary>
    public bool IsExplaining => ExplainerSlideIndex >= 0 && ExplainerSlideIndex < Explainers.Count && !IsOver;

    public Flashcard<EarTrainingChallenge>? CurrentFlashcard => IsOver ? null : Flashcards[CurrentChallengeIndex];

    /// <summary>Of each page that explains.</summary>
    public IReadOnlyList<string> ExplainersTopic => [.. Explainers.Select(static slide => slide.Topic)];

    /// <summary>Those that the learner steps through: of one topic, if it was asked about, or all that come by
    /// themselves.</summary>
    public IReadOnlyList<int> ShownExplainers => CurrentExplainerTopic.Length == 0 ? AutoShowExplainers
        : [.. ExplainersTopic.Index().Where(slide => slide.Item == CurrentExplainerTopic)
            .Select(static slide => slide.Index)];

    /// <summary>For the log: how many cards there are, and not each with all its sounds.</summary>
    public override string ToString() =>
        $"Title: {Title}, Explainers: {Explainers.Count}, Flashcards: {Flashcards.Count}, State: {State}, "
        + $"CurrentChallengeIndex: {CurrentChallengeIndex}, ExplainerSlideIndex: {ExplainerSlideIndex}";
}

internal sealed record Slide(string Topic, EarTrainingExplainer Explainer);
