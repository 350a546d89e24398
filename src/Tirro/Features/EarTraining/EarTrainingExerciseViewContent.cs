using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.EarTraining;

using Card = Flashcard<EarTrainingChallenge>;

/// <summary>The content of the ear-training page: the onboarding, the home page and the sessions. Each answer is stored
/// at once.</summary>
internal sealed class EarTrainingExerciseViewContent : EarTrainingLink.Content, IBackHandler, IEarTrainingController
{
    private const int QuestionsPerSession = 9;
    private const int TopicsPerSession = 3;

    /// <summary>Up to this number of answers a topic counts as new, and is explained first.</summary>
    private const int MaxNewTopicRepetitions = 2;

    private readonly EarTrainingView _view;
    private readonly EarTrainingOnboarding _onboarding;
    private readonly CourseLoader _loader;
    private readonly SceneObject _loadingMessage;
    private readonly SceneObject _failureMessage;

    /// <summary>Topics whose explanation the learner has read to its end.</summary>
    private readonly HashSet<string> _readTopics = [];
    private LearnerCourse _course = new([]);

    /// <summary>Incremented for each URL that is opened. If one is opened while another is still loading, the earlier
    /// one is dropped.</summary>
    private int _dispatchCount;
    private Url _url;

    public EarTrainingExerciseViewContent(EarTrainingSceneData sceneData, CourseLoader loader)
    {
        _loader = loader;
        _view = new(this, sceneData.PageAssets, () => AskToReset().LogErrors());
        _onboarding = new(CompleteOnboarding, sceneData.PageAssets);
        _loadingMessage = BuildMessage("The band is tuning up …");
        _failureMessage = BuildMessage("The exercises didn't arrive. Try again in a moment.")
            .With(Buttons.Primary(
                "Try again", () => DispatchUrl(_url), Anchored.Middle(200, Buttons.Height, 0, -70)));
        // The new object becomes this component's Object.
        _ = new SceneObject("Content")
        {
            RectNode.Fill(), this, new EarTrainingAnalytics(_view.Exercise), PageFrame.Background(),
            PageFrame.TitleBar("Ear training", RouterSingleton.GoBack), _loadingMessage, _failureMessage, _view.Object,
            _onboarding.Object,
        };
    }

    private static IMutableObservable<EarTrainingProgress> ProgressCursor =>
        CoreModelLocator.CoreModel.CursorEarTrainingProgress();

    /// <summary>Returns an explanation for tests of the page.</summary>
    public static EarTrainingExplainer GenerateTestExplainer() => new([
        new(EarTrainingExplainerElementType.Header, "This is a test explainer"),
        new(EarTrainingExplainerElementType.Text, "This is a test explainer"),
    ]);

    /// <summary>Stores an answer, even if the learner has left the page.</summary>
    public static void WriteFlashcardMasteryData(Card card)
    {
        Log.Message("WriteFlashcardMasteryData " + card.ID);
        EarTrainingAnalytics.TrackAnalytics(card);
        ProgressCursor.Swap(learner => learner.WithAnswer(card));
    }

    /// <summary>Loads the course, and shows the question that the URL names, or else the home page.</summary>
    public void DispatchUrl(Url url)
    {
        _url = url;
        Log.Message($"EarTrainingExerciseViewContent.Dispatch: {url}");
        Dispatch(EarTrainingFeature.QuestionOf(url)).LogErrors();
    }

    /// <summary>Goes back from a session to the home page. Returns false on the home page, from where the learner
    /// leaves.</summary>
    public bool StepBack()
    {
        if (Value?.Page != EarTrainingPageEnum.Exercise)
            return false;
        _view.Exercise.OnCloseButtonClick();
        return true;
    }

    public float GetTopicMastery(string topic) => _course.GetTopicMastery(topic);

    public Colour ColourOf(string topic) => _course.ColourOf(topic);

    public void GoHome() => GoHome(onboarding: false);

    /// <summary>Shows the home page or the onboarding, and selects topics and questions for the next session.</summary>
    public void GoHome(bool onboarding)
    {
        // New learners have read no explanation yet.
        if (onboarding)
            _readTopics.Clear();
        var (topics, cards) = _course.SelectTopicsAndFlashcards_Weighted(QuestionsPerSession, TopicsPerSession);
        // The page model contains the level, so it is created after the update.
        UpdateLevel(() =>
        {
            // The page may have been left meanwhile.
            if (HasModel)
            {
                SetValue(new(
                    onboarding ? EarTrainingPageEnum.Onboarding : EarTrainingPageEnum.Home,
                    GetHomePageModel(topics, cards.Count, _course.LockedUntil), GetExercisePageModel(topics, cards)));
            }
        });
    }

    /// <summary>Starts the prepared session, in which new topics are explained first.</summary>
    public void StartSession()
    {
        if (Value is not { ExerciseViewModel: { Flashcards.Count: > 0 } session } model)
            return;
        _view.Exercise.OnSessionStart();
        int[] newSlides = [.. session.Explainers.Index().Where(slide => IsNew(slide.Item.Topic))
            .Select(static slide => slide.Index)];
        SetValue(model with
        {
            Page = EarTrainingPageEnum.Exercise,
            ExerciseViewModel = WithExplanations(session, newSlides),
        });
    }

    public void StartTopicSession(string topicName)
    {
        _view.Exercise.OnSessionStart();
        ShowExercise(GetSingleTopicExercisePageModel(topicName));
    }

    public void SessionCompleted()
    {
        ProgressCursor.Swap(static learner => learner with { SessionCount = learner.SessionCount + 1 });
        Progression.Complete(EarTrainingFeature.PageUrl);
        GoHome(onboarding: false);
    }

    public void ExplainerCompleted()
    {
        if (_view.Exercise.Value is { } page)
            _readTopics.UnionWith(page.ShownExplainers.Select(slide => page.Explainers[slide].Topic));
    }

    /// <summary>Ends the onboarding, and starts the first session.</summary>
    public void CompleteOnboarding() =>
        ProgressCursor.Swap(static learner => learner with { OnboardingCompleted = true }, StartSession);

    public void ResetProgress()
    {
        foreach (var (topic, _) in _course.Topics)
        {
            topic.Pool.ResetFlashcardsMastery();
            foreach (var card in topic.Pool.AllCards)
                WriteFlashcardMasteryData(card);
        }

        _course.PassedTopics = 0;
        ProgressCursor.Swap(static learner => learner with
        {
            Level = 1,
            SessionCount = 0,
            OnboardingCompleted = false,
            Progress = new EarTrainingProgress().Progress,
        });
    }

    public JsonNode ExportCourse() => CourseDocument.ExportCourse(_course.Topics);

    protected override void ModelDidUpdate(EarTrainingViewModel? newValue)
    {
        base.ModelDidUpdate(newValue);
        if (newValue is null)
            return;
        _view.SetValue(newValue);
        _onboarding.Object.Active = newValue.Page == EarTrainingPageEnum.Onboarding;
    }

    private static SceneObject BuildMessage(string text) => new(text, active: false)
    {
        RectNode.Fill(),
        Parts.Text(
            text, "Body 1", Anchored.Middle(300, 60), null, HorizontalAlignment.Center, VerticalAlignment.Middle),
    };

    /// <summary>Returns the session with explanations at its start. They are given by their index in
    /// <see cref="EarTrainingExercisePage.Explainers"/>.</summary>
    private static EarTrainingExercisePage WithExplanations(EarTrainingExercisePage session, int[] slides) =>
        slides is []
        ? session
        : session with
        {
            AutoShowExplainers = slides,
            ExplainerSlideIndex = slides[0],
            State = EarTrainingExercisePageState.Explainer,
        };

    private async Task AskToReset()
    {
        var answer = await ModalPopup.ShowOnPage(
            PopupFrame.Medal("ear"), "Start over?",
            "Your level and all your answers will be gone.", "Cancel", "Start over");
        if (answer.index != 1 || !Exists)
            return;
        ResetProgress();
        _onboarding.SetValue(0);
        GoHome(onboarding: true);
        _view.Home.SetInitialLevel(_course);
    }

    private async Task Dispatch(string challengeId)
    {
        var dispatch = ++_dispatchCount;
        _loadingMessage.Active = true;
        _failureMessage.Active = false;
        try
        {
            await CoreModelLocator.CoreModel.WaitFor(static model => model.ProfileLoaded);
            (_course, _onboarding.Slides) = await _loader.LoadAsync();
            // A single question is played as soon as it is shown, so its sound must be ready.
            if (_course.FindCard(challengeId) is { } question)
                await question.Challenge.GeneratePromptAudioClip();
            // The learner may have left the page, or opened another question.
            if (!Exists || dispatch != _dispatchCount)
                return;
        }
        catch (Exception error) when (Exists && dispatch == _dispatchCount)
        {
            Log.Error(error);
            _loadingMessage.Active = false;
            _failureMessage.Active = true;
            return;
        }

        Log.Message("EarTrainingExerciseViewContent.Dispatch: Init done");
        _loadingMessage.Active = false;
        _course.ReadFlashcardsMasteryData(ProgressCursor.Value);
        _view.Home.SetInitialLevel(_course);
        _view.Exercise.OnSessionStart();
        if (_course.FindCard(challengeId) is { } card)
        {
            ShowExercise(GetSingleChallengeExercisePageModel(card));
            return;
        }

        _onboarding.SetValue(0);
        GoHome(!ProgressCursor.Value.OnboardingCompleted);
    }

    private void ShowExercise(EarTrainingExercisePage exercise) => SetValue(new(
        EarTrainingPageEnum.Exercise,
        GetHomePageModel(
            [.. _course.Topics.Select(static topic => topic.Topic.Name)], QuestionsPerSession,
            static _ => EarTrainingTopic.AlwaysOpen),
        exercise));

    private EarTrainingHomePage GetHomePageModel(
        IReadOnlyList<string> next, int questions, Func<int, int> lockedUntil) => new(
        ProgressCursor.Value.Level,
        [.. _course.Topics.Select((topic, i) => new EarTrainingTopic(
            topic.Topic.Name, topic.Topic.Pool.CalculateMastery(), topic.Colour, lockedUntil(i))
        {
            UnlockCondition = i == 0 ? ""
                : $"{_course.Topics[i - 1].Topic.Name} at {ResultRow.FormatPercent(topic.Topic.UnlockThreshold)}",
        })],
        next, questions, ProgressCursor.Value.SessionCount + 1);

    private EarTrainingExercisePage GetExercisePageModel(IReadOnlyList<string> topics, IReadOnlyList<Card> cards) =>
        new($"Ear Training #{ProgressCursor.Value.SessionCount + 1}", FindSlides(topics), [], cards);

    private EarTrainingExercisePage GetSingleTopicExercisePageModel(string topicName)
    {
        var slides = FindSlides([topicName]);
        return WithExplanations(
            new(topicName, slides, [], _course.FindWeakest(topicName, QuestionsPerSession)),
            [.. Enumerable.Range(0, slides.Length)]);
    }

    private static EarTrainingExercisePage GetSingleChallengeExercisePageModel(Card card) =>
        new(card.ID, [], [], [card]);

    private void UpdateLevel(Action updated)
    {
        _course.PassedTopics = (int)_course.Level - 1;
        ProgressCursor.Swap(_course.WithLevel, updated);
    }

    /// <summary>Returns the explanations of these topics.</summary>
    private Slide[] FindSlides(IReadOnlyList<string> topics) =>
        [.. topics.SelectMany(topic => (_course.Find(topic)?.Explainers ?? []).Select(page => new Slide(topic, page)))];

    /// <summary>Whether the learner has hardly answered any questions of a topic, nor read its explanation.</summary>
    private bool IsNew(string topic) => !_readTopics.Contains(topic) &&
        _course.Find(topic)?.Pool.AllCards.Sum(static card => card.Repetitions) <= MaxNewTopicRepetitions;
}
