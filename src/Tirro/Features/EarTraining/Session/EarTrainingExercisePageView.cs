/*
 * Turns the state of a training session into the visible page, and presses into the next state.
 * Handlers build a changed copy of the page and pass it to SetValue; ModelDidUpdate then chooses
 * between results, explanation and question, and fills the chosen one. A learner's answer stays in
 * the question's own view until Confirm puts the judged card into the page and moves the index on.
 * _judgedCard, _isFinished and _startTopicMastery keep what the page value doesn't hold.
 * OnSessionStart has to run before the first page of a new session, because it empties the last
 * two.
 */
using Modules.Audio;
using Orvo.Remoting.Storage;
using Tirro.Shell;
using Tirro.UI;
using static Tirro.EarTraining.EarTrainingChallengeType;
using static Tirro.EarTraining.EarTrainingExercisePage;
using static Tirro.EarTraining.EarTrainingExercisePageState;

namespace Tirro.EarTraining;

/// <summary>Shows a session: its explanations, its questions and its results.</summary>
internal sealed class EarTrainingExercisePageView : ViewModelComponent<EarTrainingExercisePage?>
{
    /// <summary>The results can't be left earlier than this, in seconds, because such a press was still meant for the
    /// last question.</summary>
    private const double MinResultSeconds = 0.4;

    private readonly IEarTrainingController _controller;
    /// <summary>
    /// Shared by the three question views and the explanations, so that a Stop from this page ends
    /// whichever of them is sounding.
    /// </summary>
    private readonly PromptPlayer _player = new();
    private readonly DotProgressIndicator _progress = new(Anchored.Top(8));
    private readonly TextLabel _title = Parts.Label("", "Caption 1", null, HorizontalAlignment.Center);
    private readonly TextLabel _topic = Parts.Label("", "Overline", "violet/400", HorizontalAlignment.Center);
    private readonly SceneObject _helpButton;
    private readonly EarTrainingListenView _listenView;
    private readonly EarTrainingQuizView _quizView;
    private readonly EarTrainingSequenceView _sequenceView;
    private readonly ExplainerView _explainerView;
    private readonly ResultsView _resultsView;
    private readonly SessionBar _bar;
    private readonly ScrollView _scroll;
    private readonly HalfWidthWhileAnswering _answerHalf = new();

    /// <summary>The progress of each topic when the session began.</summary>
    private readonly OrderedDictionary<string, float> _startTopicMastery = [];

    /// <summary>When the last answer was confirmed.</summary>
    private double _answerTime;

    /// <summary>The current question with its result; null until the answer is judged.</summary>
    private Flashcard<EarTrainingChallenge>? _judgedCard;

    /// <summary>Whether all questions of the session have been answered. It counts then, however it is
    /// left.</summary>
    private bool _isFinished;

    public EarTrainingExercisePageView(IEarTrainingController controller, IAssetProvider pageAssets)
    {
        _controller = controller;
        // The bar comes first, because the answer area is made from the space above it, and the
        // question views need that area in turn.
        _bar = new(OnPrimaryButtonClick, OnReplayButtonClick);
        AnswerArea answers = new(_bar.AreaAbove);
        _listenView = new(_player, answers);
        _quizView = new(_player, answers) { OnAnswered = { OnQuizAnswered } };
        _sequenceView = new(_player, answers) { OnAnswered = { OnSequenceAnswered } };
        _explainerView = new(pageAssets, _player);
        _resultsView = new(OnPrimaryButtonClick, OnSecondaryButtonClick, OnCloseButtonClick);
        _helpButton = Buttons.Icon(
            "help", OpenCurrentChallengeExplainer, Anchored.TopRight(8, 8, Buttons.IconSize, Buttons.IconSize),
            "text-primary");
        var column = PageFrame.Column(
            PageFrame.TitleHeight, SessionBar.Height + 16, 12, new SceneObject("Topic") { _topic }, _quizView.Object,
            _sequenceView.Object, _listenView.Object, _explainerView.Object)
            .With(new FillViewHeight()).With(_answerHalf);
        _scroll = column.GetOrAdd<ScrollView>();
        _listenView.Viewport = _quizView.Viewport = _sequenceView.Viewport = column.Rect;
        // The new object becomes this component's Object.
        _ = new SceneObject("Session", active: false)
        {
            RectNode.Fill(), this, _player, PageFrame.Background(), SessionBar.BuildBody(
                column, answers.RightHalf, new SceneObject("Header")
                {
                    Anchored.Top(PageFrame.TitleHeight),
                    new VerticalGroup { Spacing = 4, ForceExpand = (true, false), Alignment = new(0.5f, 0.5f) },
                    new SceneObject("Title") { _title }, _progress.Object,
                }, Buttons.Back(OnCloseButtonClick, icon: "close"), _helpButton), _bar.Object, _resultsView.Object,
        };
    }

    public Flashcard<EarTrainingChallenge>? CurrentFlashcard => Value?.CurrentFlashcard;

    public EarTrainingChallenge? CurrentChallenge => CurrentFlashcard?.Challenge;

    /// <summary>
    /// Null without a page or a current question, and for a type that has no view here. Callers
    /// treat null as nothing to answer or replay.
    /// </summary>
    private EarTrainingChallengeView? CurrentView => CurrentChallenge?.Type switch
    {
        Listen => _listenView,
        Quiz => _quizView,
        EarTrainingChallengeType.Sequence => _sequenceView,
        _ => null,
    };

    /// <summary>Returns the current question with the learner's answer, which the page gets when it is
    /// confirmed.</summary>
    public EarTrainingChallenge? GetAnsweredChallenge() => CurrentView?.Value;

    /// <summary>Called before the first question of a new session.</summary>
    public void OnSessionStart()
    {
        // The emptied topic list makes the next ModelDidUpdate read the starting values again.
        _player.OnSessionStart();
        _startTopicMastery.Clear();
        _isFinished = false;
    }

    /// <summary>Goes back from an explanation to the question, and from a question or the results to the home
    /// page.</summary>
    public void OnCloseButtonClick()
    {
        if (Value is { IsExplaining: true } page)
        {
            _startTopicMastery.Clear();
            SetValue(page with { State = Active, ExplainerSlideIndex = None });
            return;
        }

        Leave();
    }

    protected override void EnableStep()
    {
        // Paired with the removal in DisableStep. Without that, a disabled page would still react
        // to changed sound devices and could start a prompt.
        Stage.Running.SoundDevicesChanged += UpdateAnswerable;
        base.EnableStep();
    }

    protected override void DisableStep()
    {
        base.DisableStep();
        Stage.Running.SoundDevicesChanged -= UpdateAnswerable;
    }

    protected override void ModelDidUpdate(EarTrainingExercisePage? page)
    {
        base.ModelDidUpdate(page);
        if (page is null)
            return;
        // Filled by the first update after a clear and then left alone, so the results can
        // subtract these values from the later ones. Repeating a session doesn't clear it, so the
        // gains then count from before the first run.
        if (_startTopicMastery.Count == 0)
        {
            foreach (var (topic, mastery) in GetFlashcardsTopicsMastery(page))
                _startTopicMastery.Add(topic, mastery);
        }
        // With a single topic or question the title would repeat the topic's name below.
        _title.Object.Active = !page.Flashcards.Any(card => page.Title == card.PoolName || page.Title == card.ID);
        _title.Text = page.Title;
        // Must come before the views are switched below: the flag still tells what was visible
        // until now, so leaving an explanation, or turning its page, silences its sound.
        if (_explainerView.Object.Active)
            _player.Stop();
        var view = page.IsExplaining ? null : CurrentView;
        _answerHalf.IsAsking = view is not null;
        // A hidden view still has the answer to its last question. It must not be judged again when the view appears.
        if (view is { Object.Active: false })
            view.SetValue(CurrentChallenge);
        foreach (var other in new EarTrainingChallengeView[] { _listenView, _quizView, _sequenceView })
            other.Object.Active = other == view;
        _explainerView.Object.Active = page.IsExplaining;
        _resultsView.Object.Active = page.IsOver;
        _bar.Object.Active = !page.IsOver;
        _progress.Object.Active = !page.IsOver;
        // Each update starts from the same scroll position, so a new question or slide doesn't
        // open at the offset where the last one was left.
        _scroll.NormalisedPosition = new(0, 1);
        if (page.IsOver)
            ShowResultsPage(page);
        else if (page.IsExplaining)
            ShowExplainer(page);
        else if (view is not null)
            ShowChallenge(page, view);
    }

    private void ShowChallenge(EarTrainingExercisePage page, EarTrainingChallengeView view)
    {
        var card = page.Flashcards[page.CurrentChallengeIndex];
        _topic.Object.Active = true;
        _topic.Text = card.PoolName;
        _topic.Colour = _controller.ColourOf(card.PoolName);
        _helpButton.Active = page.ExplainersTopic.Contains(card.PoolName);
        // The list holds the results of the questions before this one: it is empty at index 0 and
        // has two entries at index 2.
        _progress.SetValue(new(
            page.Flashcards.Count, page.CurrentChallengeIndex,
            [.. page.Flashcards.Take(page.CurrentChallengeIndex).Select(static answered => answered.Completed)]));
        // The judgement belongs to one question. If it were kept, StoreResult would hold on to it
        // and Confirm would write the previous card into this question's place.
        _judgedCard = null;
        _bar.NextText = "Next exercise";
        _bar.CanGoOn = false;
        _bar.CanReplay = view.HasPrompt;
        _bar.Message = "";
        // Assigned before SetValue below, so that the handler is in place for the new question,
        // and it replaces the handler of the last one. With a complete answer it leaves the
        // message alone, because ShowJudgement may have written there whether the answer was
        // right.
        view.OnValueChanged = challenge =>
        {
            _bar.CanGoOn = challenge?.IsComplete == true;
            if (_bar.CanGoOn)
                _bar.FocusNext();
            else
                _bar.Message = SoundProblem.Message ?? "";
            // The learner comes back from an explanation to a question that they have already answered.
            if (challenge?.IsJudged == true)
                _helpButton.Active = false;
        };
        // A question with a prompt gets its sound through UpdateAnswerable. One without would
        // otherwise let the previous question's sound run on.
        if (!view.HasPrompt)
            _player.Stop();
        view.SetValue(card.Challenge);
        UpdateAnswerable();
        // Gets the following question's sound ready while this one is being answered. With five
        // cards, index 3 prepares card 4, and index 4 prepares nothing.
        if (page.CurrentChallengeIndex + 1 < page.Flashcards.Count)
            _player.Prepare(page.Flashcards[page.CurrentChallengeIndex + 1].Challenge);
    }

    private void ShowExplainer(EarTrainingExercisePage page)
    {
        _player.Stop();
        var (topic, explainer) = page.Explainers[page.ExplainerSlideIndex];
        // Hidden if the explanation's title is the topic's name, as in most cases.
        _topic.Object.Active = explainer.Elements.All(element => element.Text != topic);
        _topic.Text = topic;
        _topic.Colour = _controller.ColourOf(topic);
        _helpButton.Active = false;
        _explainerView.Show(explainer, _topic.Colour);
        // The dots count the shown slides, not the whole list of explanations. If slides 4, 7 and
        // 9 are shown and 7 is current, the position is 1. A slide that isn't among them gives
        // position 0, the default of the pair.
        _progress.SetValue(new(page.ShownExplainers.Count, page.ShownExplainers.Index()
            .FirstOrDefault(slide => slide.Item == page.ExplainerSlideIndex).Index));
        _bar.NextText = "Next exercise";
        _bar.CanGoOn = true;
        _bar.CanReplay = false;
        _bar.Message = SoundProblem.Message ?? "";
    }

    /// <summary>Disables the answers until the question can be heard.</summary>
    private void UpdateAnswerable()
    {
        // Runs for each new question and whenever the sound devices change. It does nothing
        // without a page or on the results.
        if (Value is not { IsOver: false } page)
            return;
        var view = page.IsExplaining ? null : CurrentView;
        // A complete answer stays as it is, even if the sound fails now: neither its message is
        // overwritten nor its prompt started again.
        if (view?.Value is { IsComplete: true })
            return;
        var problem = SoundProblem.Message;
        _bar.Message = problem ?? "";
        // Stops here if the view already matches the state of the sound. The prompt therefore
        // starts at the change from disabled to enabled, and a further device event without such a
        // change doesn't restart it.
        if (view is null || view.CanAnswer == problem is null)
            return;
        view.CanAnswer = problem is null;
        if (view is { CanAnswer: true, HasPrompt: true })
            view.PlayPrompt();
    }

    private void ShowResultsPage(EarTrainingExercisePage page)
    {
        _player.Stop();
        var mastery = GetFlashcardsTopicsMastery(page).ToDictionary();
        // The score is the share of completed cards, such as 3 of 4 = 0.75. The cast prevents
        // integer division, and the lower limit of 1 turns an empty session into 0 instead of a
        // division by zero. Each row shows the gain since the start: a topic that went from 0.3 to
        // 0.45 gets 0.15.
        _resultsView.Show(
            page.State == RetryConfirmation,
            (float)page.Flashcards.Count(static card => card.Completed) / Math.Max(1, page.Flashcards.Count),
            _startTopicMastery.Select(topic => (
                new EarTrainingSessionResultRow(topic.Key, mastery.GetValueOrDefault(topic.Key) - topic.Value),
                _controller.ColourOf(topic.Key))));
    }

    /// <summary>
    /// Several cards can share a topic. Distinct is required, because both callers put the pairs
    /// into a dictionary, where a repeated key would throw. The topics keep the order in which the
    /// cards first name them.
    /// </summary>
    private IEnumerable<KeyValuePair<string, float>> GetFlashcardsTopicsMastery(EarTrainingExercisePage page) =>
        page.Flashcards.Select(static card => card.PoolName).Distinct()
            .Select(topic => KeyValuePair.Create(topic, _controller.GetTopicMastery(topic)));

    /// <summary>
    /// Serves both the bar and the results, so the page's state decides what a press means. The
    /// results are tested first; an unfinished answer matches no branch, and the press has no
    /// effect.
    /// </summary>
    private void OnPrimaryButtonClick()
    {
        if (Value is not { } page)
            return;
        if (page.IsOver && page.State == Results)
        {
            if (Stage.Running.Clock.Time - _answerTime < MinResultSeconds)
                return;
            // A second press must not end another session.
            SetValue(page with { State = Active });
            Leave();
        }
        else if (page.IsOver && page.State == RetryConfirmation)
        {
            // Restarts the player but not the whole session: _isFinished stays true, so leaving in
            // the middle of the repeat still counts as completed. The cards keep their results
            // from the first run until they are answered again.
            _player.OnSessionStart();
            SetValue(page with { State = Active, CurrentChallengeIndex = 0 });
        }
        else if (page.IsExplaining)
        {
            ShowNextExplainer(page);
        }
        else if (GetAnsweredChallenge() is { IsComplete: true } answered)
        {
            Confirm(page, answered);
        }
    }

    private void Leave()
    {
        _startTopicMastery.Clear();
        // The flag is read before it is reset, as it decides whether the controller hears of a
        // completed session or of a mere return home.
        if (_isFinished)
            _controller.SessionCompleted();
        else
            _controller.GoHome();
        _isFinished = false;
    }

    private void ShowNextExplainer(EarTrainingExercisePage page)
    {
        // Takes the slides after the current one. With 4, 7 and 9 shown and 7 current, 9 is left
        // and comes next; at 9 nothing is left, so the explanation is reported as completed and
        // the question returns. A current slide that isn't in the list also leaves nothing.
        var next = page.ShownExplainers.SkipWhile(slide => slide != page.ExplainerSlideIndex).Skip(1).ToArray();
        if (next.Length == 0)
            _controller.ExplainerCompleted();
        SetValue(next.Length > 0 ? page with { ExplainerSlideIndex = next[0] }
            : page with { State = Active, ExplainerSlideIndex = None });
    }

    /// <summary>Confirms the answer. For a sequence, the correct one is shown first.</summary>
    private void Confirm(EarTrainingExercisePage page, EarTrainingChallenge answered)
    {
        // A sequence needs two presses. The first sets ShowCorrectAnswer, which colours the
        // chords, and judges the answer while the page stays on this question. The second finds
        // the flag set and goes on below. The other types pass straight through.
        if (answered is { Type: EarTrainingChallengeType.Sequence, ShowCorrectAnswer: false })
        {
            _sequenceView.SetValue(answered with { ShowCorrectAnswer = true });
            _bar.NextText = "Next exercise";
            ShowJudgement(answered);
            return;
        }

        // Must be set before SetValue, which may bring up the results at once;
        // OnPrimaryButtonClick measures their minimum time from here.
        _answerTime = Stage.Running.Clock.Time;
        // For a quiz or a sequence the card is already judged by now, and this changes nothing. A
        // listening question has raised no judgement before, so it gets its result here.
        StoreResult(answered);
        // The card is replaced in a copy, so the page value that is still current keeps its own
        // list.
        var cards = page.Flashcards.ToArray();
        cards[page.CurrentChallengeIndex] = _judgedCard ?? cards[page.CurrentChallengeIndex];
        // After the last card the index equals the number of cards: with five cards, confirming
        // index 4 gives 5 and the state Results.
        SetValue(page with
        {
            Flashcards = cards,
            CurrentChallengeIndex = page.CurrentChallengeIndex + 1,
            State = page.CurrentChallengeIndex + 1 == cards.Length ? Results : Active,
        });
    }

    /// <summary>Stores the result as soon as the learner sees it, so that it isn't lost if they leave then.</summary>
    private void StoreResult(EarTrainingChallenge answered)
    {
        if (Value is not { } page)
            return;
        // Runs twice for a quiz or a sequence, at the judgement and at the confirmation. The card
        // is updated the first time alone, so one answer can't count double. The flag is merged
        // with "or", so an early question of a repeated session doesn't take back a finished one.
        _judgedCard ??= page.CurrentFlashcard?.Update(answered.IsCorrect);
        _isFinished |= page.CurrentChallengeIndex + 1 == page.Flashcards.Count;
    }

    /// <summary>Switches between the results and the question whether to repeat the session.</summary>
    private void OnSecondaryButtonClick()
    {
        if (Value is { IsOver: true } page)
            SetValue(page with { State = page.State == Results ? RetryConfirmation : Results });
    }

    private void OnReplayButtonClick() => CurrentView?.PlayPrompt();

    public void OpenCurrentChallengeExplainer()
    {
        if (Value is not { CurrentFlashcard: { } card } page)
            return;
        // The slides are read from the changed copy, which already names the card's topic. If it
        // has none to show, the copy is dropped and the question stays.
        var asked = page with { State = Explainer, CurrentExplainerTopic = card.PoolName };
        if (asked.ShownExplainers is [var first, ..])
            SetValue(asked with { ExplainerSlideIndex = first });
    }

    private void OnQuizAnswered(bool isCorrect)
    {
        if (_quizView.Value is { } answered)
            ShowJudgement(answered);
    }

    /// <summary>
    /// Raised once the gaps are filled, and again when the solution is shown. The first time the
    /// next press still has to reveal the solution, hence "Confirm".
    /// </summary>
    private void OnSequenceAnswered(bool isCorrect) =>
        _bar.NextText = _sequenceView.Value?.ShowCorrectAnswer == true ? "Next exercise" : "Confirm";

    private static void PlayAnswerSound(bool isCorrect) =>
        SoundManager.Instance?.PlaySound(isCorrect ? "QuizCorrect1" : "QuizWrong2");

    /// <summary>Stores, shows and plays whether the answer was right.</summary>
    private void ShowJudgement(EarTrainingChallenge answered)
    {
        // Stored before the sound and the message, so that the result is kept from the moment the
        // learner can notice it.
        StoreResult(answered);
        PlayAnswerSound(answered.IsCorrect);
        var correctAnswer = string.Join(", ", answered.CorrectAnswer);
        _bar.Message = answered.IsCorrect ? "That's it. You heard it."
            : ChordWords.ToPrintedSigns($"Not this time: <i>{correctAnswer}</i>. Hear it again?");
    }
}
