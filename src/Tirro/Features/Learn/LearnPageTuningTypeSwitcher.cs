using Orvo.Music.Instrument;
using Tirro.Model;

namespace Tirro.Learn;

/// <summary>Chooses the JSON file for the Learn tab: the path or the courses, for the learner's instrument.</summary>
internal sealed class LearnPageTuningTypeSwitcher : LifecycleBehaviour
{
    private const string ChordsPage = "chords.json";

    private bool? _isBaritone;

    public static IMutableObservable<InstrumentDefinitionData> Instrument =>
        CoreModelLocator.CoreModel.CursorInstrumentDefinitionData();

    public static string PageFor(InstrumentDefinitionData instrument) =>
        (instrument.UkuleleTuning == TuningType.Baritone, instrument.LearnPageState) switch
        {
            (true, LearnPageState.Courses) => "baritone_courses.json",
            (true, _) => "baritone.json",
            (_, LearnPageState.Courses) => "courses.json",
            _ => "standard.json",
        };

    /// <summary>Returns the JSON file for a page below the Learn tab. The page with the videos of chords depends on the
    /// instrument.</summary>
    public static string PageFor(InstrumentDefinitionData instrument, string page) =>
        instrument.UkuleleTuning == TuningType.Baritone && page.StartsWith(ChordsPage, StringComparison.Ordinal)
            ? "chords_bar.json" + page[ChordsPage.Length..] : page;

    public static void ShowLearn() => Show(LearnPageState.Learn);

    /// <summary>Shows the courses in place of the path.</summary>
    public static void ShowSkill() => Show(LearnPageState.Courses);

    /// <summary>Removes the pages of modules from the history after a change of the instrument. The current page
    /// stays.</summary>
    public static void RemoveModuleUrl()
    {
        var history = RouterSingleton.Bookmark;
        string[] remaining = [.. history.Where(static (url, i) => i == 0 || !url.Contains("learn/module"))];
        if (remaining.Length < history.Count)
            RouterSingleton.SetHistory(remaining, route: false);
    }

    private static void Show(LearnPageState state) => Instrument.CursorLearnPageState().Swap(_ => state);

    protected override void StartStep() => SubscribeUntilDestroy(Instrument, OnInstrumentChanged);

    private void OnInstrumentChanged(InstrumentDefinitionData instrument)
    {
        var isBaritone = instrument.UkuleleTuning == TuningType.Baritone;
        if (_isBaritone is { } wasBaritone && wasBaritone != isBaritone)
            RemoveModuleUrl();
        _isBaritone = isBaritone;
    }
}
