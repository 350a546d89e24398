using Modules.Audio;
using Modules.Audio.Chords;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.PlayAlong;

/// <summary>What counts as played, and what comes after the last bar: the learner rates the song, and sees how it
/// went.</summary>
internal sealed class SongEnding
{
    /// <summary>Of the song.</summary>
    private const float SongCompletionThreshold = 0.75f;

    private readonly SongRoutes _routes;
    private readonly SongTransport _transport;
    private readonly KaraokeChordTracker _tracker;
    private readonly KaraokeMicrophone _microphone;
    private readonly EndScreenButtons _buttons;

    /// <summary>All that the song wants, from its first bar to its last.</summary>
    private IReadOnlyList<string> _chordsInOrder = [];

    /// <summary>Of the round that has just ended.</summary>
    private SongResult _result = new(0, null);

    public SongEnding(
        SongRoutes routes, SongTransport movement, KaraokeChordTracker tracker, KaraokeMicrophone microphone,
        Action playAgain)
    {
        _routes = routes;
        _transport = movement;
        _tracker = tracker;
        _microphone = microphone;
        _buttons = new(routes.NextSongInPlayList, playAgain);
        EndScreen = new(
            DismissEndScreen, microphone.SetChordInfo, routes.Route, ShowResults, _buttons.Object);
        microphone.ObstacleChanged += EndScreen.ShowObstacle;
        SelfAssessment.OnSongSelfAssessmentDone.AddListener(ShowEndScreenFromSelfAssessment);
    }

    /// <summary>The last bar is through.</summary>
    public event Action? Ended;

    /// <summary>With the address of a song that counts as played.</summary>
    public event Action<string>? Completed;

    /// <summary>The learner closes the last screen, and leaves the song.</summary>
    public event Action<string>? Dismissed;

    public IKaraokeContent Content
    {
        set => _chordsInOrder =
            [.. value.Sections.SelectMany(static bar => bar.Chords).Select(static chord => chord.Id).OfType<string>()];
    }

    /// <summary>None if nobody listened. Whoever was never heard and can't be now learns why, and not what they have
    /// missed.</summary>
    private Playthrough? Heard => _tracker.CurrentPlaythrough is { HasChords: true } round
        && (round.HasHeardAnything || _microphone.IsHearing) ? round : null;

    public SongSelfAssessment SelfAssessment { get; } = SongSelfAssessment.Build();

    public EndScreen EndScreen { get; }

    /// <summary>The song was played far enough to count.</summary>
    public bool CheckForSongCompletion() =>
        _transport.Position > _transport.Transport?.Duration * SongCompletionThreshold;

    /// <summary>The last bar is through. What was heard of it counts, and so does the song, whatever becomes of the
    /// question how it went.</summary>
    public void SongEnded()
    {
        _result = new(0, Heard?.Datapoint)
        {
            PlayedShare = _transport.PlayedShare,
            HasHeardStrums = _tracker.CurrentPlaythrough is { HasHeardStrums: true },
            Reason = _tracker.CurrentPlaythrough?.Reason,
        };
        SaveChords();
        CompleteSong();
        Ended?.Invoke();
    }

    /// <summary>Tells once in each round that the song counts: at once, for nobody knows how the learner will leave
    /// it.</summary>
    public void CompleteSong()
    {
        if (_transport.HasCounted)
            return;
        _transport.HasCounted = true;
        SaveChords();
        Completed?.Invoke(_routes.Address);
    }

    /// <summary>Of a round that was rated before.</summary>
    public void ShowEndScreen(SongResult result) => Show(result, isNews: false);

    public void HideEndScreen()
    {
        SelfAssessment.Hide();
        EndScreen.Hide();
    }

    public void ShowEndScreenFromSelfAssessment(int stars)
    {
        Show(_result with { Stars = stars }, isNews: true);
        SoundManager.Instance?.PlaySound("ShortCompletion");
    }

    public void DismissEndScreen()
    {
        Dismissed?.Invoke(RouterSingleton.CurrentUrl);
        TirrookeView.OnExitPressed();
    }

    private void SaveChords()
    {
        if (Heard is not null)
            _tracker.CompleteSong().Catch(static error => Log.Error(error));
    }

    private void Show(SongResult result, bool isNews)
    {
        _result = result;
        var song = CoreModelLocator.CoreModel.Value.TirrookeData;
        _buttons.Show(_routes.Address, _routes.HasNextSongInPlayList);
        EndScreen.Show(result, song.songInformation.SongName ?? "", song.chordList, _chordsInOrder, isNews);
        EndScreen.ShowObstacle(_microphone.Obstacle);
    }

    private void ShowResults()
    {
        if (CoreModelLocator.CoreModel.Value.TirrookeData.currentSongId is not { } song)
            return;
        SuspendedActivity.Suspend(_routes.Address, SongCheckpoint.Start with { Result = _result });
        _routes.Route(ResultScreenView.AddressOf(song));
    }
}
