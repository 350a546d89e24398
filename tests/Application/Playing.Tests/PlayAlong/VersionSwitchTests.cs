/*
 * Builds the switch between the versions of a song on a bare stage, without the application. The
 * constructor connects it to a list of the selected versions, and Open then shows it and fills it
 * with recordings and a preference. The tests compare its state, its highlighted background and
 * that list.
 */
using Modules.Content.Music;
using Tirro.PlayAlong;

namespace Playing.Tests;

public sealed class VersionSwitchTests : StageTest
{
    private sealed record Recording(SongStreamVersion SongStreamVersion) : ISongStream
    {
        public float Speed => 1;

        public int Tempo => 100;

        public string Url => "";

        public float Margin => 0;
    }

    private readonly MultiToggleGroup _versions;
    private readonly List<SongStreamVersion> _selected = [];

    public VersionSwitchTests() => _versions = VersionSwitch.Build(_selected.Add);

    private void Open(SongStreamVersion preference, params IEnumerable<SongStreamVersion> versions)
    {
        Show(new SceneObject("Song") { At(20, 100, 372, 40), _versions });
        _versions.Init(versions.Select(static version => new Recording(version)), preference);
        Host.Step(20);
    }

    [Fact]
    public void OffersOnlyTheVersionsOfTheSong()
    {
        // The preferred version is not among the two offered, so the first one is expected
        // instead.
        Open(SongStreamVersion.PracticeFull, SongStreamVersion.BandFull, SongStreamVersion.BandNoVocals);
        // The song has no version of the preferred kind.
        Assert.Equal(SongStreamVersion.BandFull, _versions.State);
        Assert.Null(Host.Stage.Scenes.Find("Practice"));
        Host.Click("No tune");
        Host.Step(20);
        // Holds the click alone, so the choice made by Init was not reported as a selection.
        Assert.Equal([SongStreamVersion.BandNoVocals], _selected);
        Assert.Equal(Host.Find("No tune").Rect.WorldMiddle.X, _versions.Background.WorldMiddle.X, 0.1f);
        // Another window leaves less room.
        Host.Find("Song").Rect.Width = 240;
        // One step has to be enough for the background to follow its button to the new place.
        Host.Step();
        Assert.Equal(Host.Find("No tune").Rect.WorldMiddle.X, _versions.Background.WorldMiddle.X, 0.1f);
    }

    [Fact]
    public void RejectsAMissingVersion()
    {
        Open(SongStreamVersion.Metronome, SongStreamVersion.BandFull, SongStreamVersion.Metronome);
        Assert.Equal(SongStreamVersion.Metronome, _versions.State);
        // A state without a button is refused: the former one stays, nothing is reported as
        // selected, and the log names the rejected value.
        _versions.SetState(SongStreamVersion.NoAudio);
        Assert.Equal((SongStreamVersion.Metronome, 0), (_versions.State, _selected.Count));
        Assert.Contains(Host.Log, static line => line.Text.Contains("non-existing state: NoAudio"));
    }
}
