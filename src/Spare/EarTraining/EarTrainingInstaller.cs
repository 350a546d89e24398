using Orvo.Remoting.Storage;
using Tirro.Model;
using static Tirro.EarTraining.EarTrainingPageEnum;

namespace Tirro.EarTraining;

/// <summary>Ear training as a separate scene, with a course that is given or read from a JSON file. All topics are
/// open, and each session has the first cards of all topics.</summary>
internal sealed class EarTrainingInstaller : Behaviour, IEarTrainingController
{
    private const int QuestionCount = 9;

    private readonly EarTrainingView _view;
    private LearnerCourse _course = new([]);
    private int _sessionCount;

    public EarTrainingInstaller(IAssetProvider pageAssets)
    {
        PageAssets = pageAssets;
        _view = new(this, pageAssets);
        // Puts this component and its view on a new object.
        _ = new SceneObject("Ear training") { RectNode.Fill(), this, _view.Object };
    }

    public IReadOnlyCollection<CourseTopic>? Course { get; init; }

    public string CourseJsonUrl { get; init; } = "ears/course.json";

    public IReadOnlyList<ISliceSampler> Samplers { get; init; } = [];

    /// <summary>The learner's progress. By default it lasts as long as the scene.</summary>
    public IMutableObservable<EarTrainingProgress> Progress { get; init; } =
        new MutableObservable<EarTrainingProgress>(new());

    private IAssetProvider PageAssets { get; }

    public void GoHome() =>
        ShowPage(EarTrainingPageEnum.Home, GetHomePageModel(QuestionCount), GetExercisePageModel(QuestionCount));

    public void SessionCompleted() => GoHome();

    /// <summary>Does nothing, since there are no explanations here.</summary>
    public void ExplainerCompleted() { }

    public void StartSession()
    {
        _view.Exercise.OnSessionStart();
        _view.Swap(static model => model is null ? null : model with { Page = Exercise });
    }

    public void StartTopicSession(string topicName)
    {
        _view.Exercise.OnSessionStart();
        ShowPage(Exercise, GetHomePageModel(QuestionCount), new(
            topicName, [], [], _course.Find(topicName)?.Pool.GetFlashcards(QuestionCount) ?? []));
    }

    public float GetTopicMastery(string topic) => _course.GetTopicMastery(topic);

    public Colour ColourOf(string topic) => _course.ColourOf(topic);

    public EarTrainingHomePage GetHomePageModel(int challengesCount) => new(
        Progress.Value.Level,
        [.. _course.Topics.Select(static topic => new EarTrainingTopic(
            topic.Topic.Name, topic.Topic.Pool.CalculateMastery(), topic.Colour, EarTrainingTopic.AlwaysOpen))],
        [.. _course.Topics.Select(static topic => topic.Topic.Name)], challengesCount, _sessionCount + 1);

    /// <summary>Returns a session with this number of questions, spread over all topics. If there are more topics than
    /// questions, only the first topics have one.</summary>
    public EarTrainingExercisePage GetExercisePageModel(int challengesCount)
    {
        var questionsPerTopic = Math.Max(1, challengesCount / Math.Max(1, _course.Topics.Count));
        return new($"Ear Training #{++_sessionCount}", [], [], [.. _course.Topics
            .SelectMany(topic => topic.Topic.Pool.GetFlashcards(questionsPerTopic) ?? []).Take(challengesCount)]);
    }

    public JsonNode ExportCourse() => CourseDocument.ExportCourse(_course.Topics);

    protected override void WakeStep()
    {
        foreach (var sampler in Samplers)
            SliceSampler.Register(sampler);
    }

    protected override void StartStep() => LoadAndShowCourse().LogErrors();

    private async Task LoadAndShowCourse()
    {
        _course = new(Course is null
            ? [.. CourseDocument.LoadCourse(await PageAssets.Json(CourseJsonUrl), WriteFlashcardMasteryData)]
            : [.. Course.Select(topic => new DocumentTopic(topic, CourseDocument.RandomColour(Random.Shared)))]);
        if (!Exists)
            return;
        foreach (var topic in Course ?? [])
            topic.Pool.SubscribeToAnswers(WriteFlashcardMasteryData);
        _course.ReadFlashcardsMasteryData(Progress.Value);
        GoHome();
    }

    private void WriteFlashcardMasteryData(Flashcard<EarTrainingChallenge> card) =>
        Progress.Swap(learner => learner.WithAnswer(card));

    private void ShowPage(EarTrainingPageEnum page, EarTrainingHomePage home, EarTrainingExercisePage exercise) =>
        _view.SetValue(new(page, home, exercise));
}
