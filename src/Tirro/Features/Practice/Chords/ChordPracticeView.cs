using Modules.Init;
using Orvo.Music.Instrument;
using Tirro.Learn;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Practice;

/// <summary>Reads the chords to practise from the URL, and their fingerings from the learner's
/// instrument.</summary>
public sealed class ChordPracticeView : ChordPracticeLink.SceneView, IPageOpened
{
    private const string ChordsParameter = "chords";

    /// <summary>With this parameter in the URL, the chords are drawn from those that the learner knows.</summary>
    private const string QuizParameter = "randomized_quiz";

    /// <summary>With this parameter in the URL, the strings are plucked one by one.</summary>
    private const string PickedParameter = "picked";

    /// <summary>The maximum number of chords from a URL, since a link may contain thousands.</summary>
    private const int MaxChords = 100;

    /// <summary>The time from hearing a chord to its check mark.</summary>
    private const float CheckMarkDelaySeconds = 0.1f;

    private readonly Observable<LinkedChords> _linked = new(new([]));
    private readonly Observable<IStringInstrumentDefinition?> _instrumentDefinition = new();
    private Url _url;

    /// <summary>Creates the model. If the URL has no chords, those that the learner has saved are
    /// practised.</summary>
    public override IMutableObservable<ChordPracticeViewModel> CreateViewModel() => CoreModelLocator.CoreModel
        .CursorGetSet(
            static model => new ChordPracticeViewModel(model.ChordPracticeData, null),
            static (model, view) => model with { ChordPracticeData = view.ChordPractice })
        .ZipWith(
            _linked, static (view, linked) => linked.ApplyTo(view), static view => view)
        .ZipWith(
            _instrumentDefinition, static (view, instrument) => view with { InstrumentDefinition = instrument },
            static view => view);

    public void Opened(Url url) => LoadUrl(url);

    public void LoadUrl(Url url)
    {
        _url = url;
        if (url.QueryContains(QuizParameter))
            DrawQuiz(url).LogErrors();
        else
            _linked.Value = new(ParseChordList(url), url.QueryContains(PickedParameter));
    }

    /// <summary>Draws other chords for a random quiz.</summary>
    public void DrawAgain()
    {
        if (_url.QueryContains(QuizParameter))
            DrawQuiz(_url).LogErrors();
    }

    /// <summary>Returns to the chords that the learner has saved.</summary>
    public void ResetUrl() => LoadUrl(new());

    /// <summary>Called when the expected chord was heard. It completes the chord after a moment.</summary>
    public void OnCorrectChord() => StartRoutine(NextChord());

    /// <summary>Reads the groups of chords from a URL: "chords=C,Am&amp;chords=F" has two.</summary>
    public static IReadOnlyList<IReadOnlyList<string>> ParseChordList(Url url) =>
        !url.QueryContains(ChordsParameter) ? [] :
        [
            .. url.Query![ChordsParameter]
                .SelectMany(static (group, index) => (group ?? "").Split(',').Select(chord => (Group: index, chord)))
                .Take(MaxChords).GroupBy(static entry => entry.Group, static entry => entry.chord)
                .Select(static group => group.ToArray()),
        ];

    /// <summary>Draws up to three different chords. Those that were asked before only come if there are too few
    /// others.</summary>
    public static IReadOnlyList<string> RandomizeChordsForQuiz(
        IReadOnlyList<string> chords, params IEnumerable<string> askedBefore) =>
        [
            .. chords.Distinct().OrderBy(askedBefore.Contains)
                .ThenBy(static _ => Stage.Running.Random.NextFraction).Take(QuizChords.MinChords),
        ];

    protected override void StartStep()
    {
        base.StartStep();
        SubscribeToInstrument().LogErrors();
    }

    /// <summary>Draws chords that the learner knows, once the lessons have loaded.</summary>
    private async Task DrawQuiz(Url url)
    {
        if (ActivityDataManager.Instance is not { } path)
            return;
        // WhenAny also continues if the lessons can't be loaded.
        await Task.WhenAny(path.DataLoaded);
        var chords = RandomizeChordsForQuiz(
            path.GetLearnedChordsForLearningPathProgress(), _linked.Value.Groups.SelectMany(static group => group));
        if (Exists && url.ToString() == _url.ToString())
            _linked.Value = new(chords.Count == 0 ? [] : [chords]);
    }

    private async Task SubscribeToInstrument()
    {
        var configuration = await ServiceManager.DependOn<IContentConfiguration>(typeof(ChordPracticeView));
        SubscribeUntilDestroy(
            CoreModelLocator.CoreModel.CursorInstrumentDefinitionData(),
            instrument => LoadFingerings(configuration, instrument.UkuleleTuning).LogErrors());
    }

    private async Task LoadFingerings(IContentConfiguration configuration, TuningType tuning)
    {
        if (await configuration.ReadChordsIfCurrent(tuning) is { } fingerings && Exists)
            _instrumentDefinition.Value = fingerings;
    }

    private IEnumerator<Wait> NextChord()
    {
        yield return Wait.Seconds(CheckMarkDelaySeconds);
        ContentViewObject?.Get<ChordPracticeViewContent>()?.CompleteChord();
    }

    /// <summary>The groups of chords from the URL. They are kept, so that a random quiz stays while other data
    /// change.</summary>
    /// <param name="Groups">Empty if the URL has no chords.</param>
    /// <param name="ArePicked">Whether the strings are plucked one by one, not strummed.</param>
    private sealed record LinkedChords(IReadOnlyList<IReadOnlyList<string>> Groups, bool ArePicked = false)
    {
        public ChordPracticeViewModel ApplyTo(ChordPracticeViewModel view) => Groups.Count == 0 ? view
            : view with { ChordPractice = view.ChordPractice with { Chords = Groups }, IsPicked = ArePicked };
    }
}
