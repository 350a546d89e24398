/*
 * Puts the chord buttons and the switch for extended chords on a test stage and checks what they
 * report. The constructor builds a handler that adds each selection to _selected, and gives it a
 * provider that knows a video for one chord only. A test first shows the handler together with a
 * model provider, then calls ShowButtons, and only then selects or looks up chords. xUnit creates
 * a new instance for each case, so _selected starts empty.
 */
using Orvo.Music.Instrument;
using Orvo.Remoting.Storage;
using Orvo.UI.Visual;
using Tirro.Model;
using Tirro.VideoLessons;

namespace Practice.Tests;

public sealed class ChordButtonTests : StageTest
{
    private static readonly ChordInfo ChordWithVideo = new("Am", "video/am");

    private readonly List<string?> _selected = [];
    private readonly TirroChordButtonHandler _chords;

    private sealed class TestModelProvider : TirroModelProvider
    {
        protected override IMutableObservable<TirroModel> InitializeData() =>
            new Observable<TirroModel> { Value = new() };
    }

    public ChordButtonTests()
    {
        _chords = ChordButtons.Build(_selected.Add);
        _chords.Provider = new(ChordWithVideo);
    }

    [Fact]
    public void AddsOneButtonPerChord()
    {
        Show(new SceneObject("Song") { At(20, 100, 372, 200), new TestModelProvider(), _chords });
        // Four names give two buttons: the empty name gets none, and the second "C" shares the
        // first one's.
        _chords.ShowButtons(["C", "Am", "", "C"]);
        Host.Step();
        Assert.Equal(2, _chords.ButtonCount);
        _chords.SelectFirst();
        // The provider knows only Am, so C gets an info that holds just its name.
        Assert.Equal(new ChordInfo("C"), _chords.GetCurrentChordInfo("C"));
        // The chord is already selected.
        _chords.SelectFirst();
        Assert.Equal(["C"], _selected);
        Assert.Equal(ChordWithVideo, _chords.GetCurrentChordInfo("Am"));
        // Selecting the first chord reports again here, because the lookup of Am in between made
        // that chord the current one.
        _chords.SelectFirst();
        Assert.Equal(["C", "C"], _selected);
        CoreModelLocator.CoreModel.CursorInstrumentDefinitionData().Swap(static _ => new(TuningType.LowG));
        Host.Step();
        Assert.Equal(ChordWithVideo, _chords.GetCurrentChordInfo("Am"));
        // The video still fits with a low G, but not in D tuning, where the lookup falls back to
        // the bare name.
        CoreModelLocator.CoreModel.CursorInstrumentDefinitionData().Swap(static _ => new(TuningType.D));
        Host.Step();
        Assert.Equal(new ChordInfo("Am"), _chords.GetCurrentChordInfo("Am"));
    }

    [Theory]
    [InlineData("page=2&current=Am", "Am")]
    [InlineData("chord=C", "C")]
    [InlineData("current=D", null)]
    public void FindsTheChordOfAnAddress(string query, string? chord)
    {
        Show(new SceneObject("Song") { At(20, 100, 372, 200), new TestModelProvider(), _chords });
        _chords.ShowButtons(["C", "Am"]);
        // D has no button, so its lookup has to throw instead of returning an empty info.
        if (chord is null)
            Assert.Throws<KeyNotFoundException>(() => _chords.GetInfo(query));
        else
            Assert.Equal(chord, _chords.GetInfo(query).chordName);
    }

    [Fact]
    public void StoresThePreferenceForExtendedChordsAsText()
    {
        Observable<string?> preference = new() { Value = "True" };
        Show(new SceneObject("Song") { At(20, 100, 372, 55), ChordButtons.BuildExtendedChordsSwitch(preference) });
        var toggle = Host.Find("Switch").Get<ToggleButton>()!;
        Assert.True(toggle.State);
        Host.Click("Switch");
        Assert.Equal("False", preference.Value);
        // The binding works both ways: text set from outside moves the toggle at once, without a
        // step, and null counts as off.
        preference.Value = "True";
        Assert.True(toggle.State);
        preference.Value = null;
        Assert.False(toggle.State);
    }
}
