using Modules.Audio;
using Tirro.Model;

namespace Tirro.PlayAlong;

/// <summary>Decides whether a song counts as played, and shows the rating and the result after its last bar.</summary>
internal sealed class SongEnding
{
    private readonly SongNavigation _navigation;
    private readonly SongTransport _transport;
    private readonly KaraokeChordTracker _tracker;
    private readonly KaraokeMicrophone _microphone;
    private readonly EndScreenButtons _buttons;

    /// <summary>The song's chords from the first bar to the last, with repetitions.</summary>
    private IReadOnlyList<string> _chordsInOrder = [];

    /// <summary>The latest result of the open song.</summary>
    private SongResult _result = new(0, null);

    public SongEnding(
        SongNavigation navigation, SongTransport transport, KaraokeChordTracker tracker, KaraokeMicrophone microphone,
        Action playAgain)
    {
        _navigation = navigation;
        _transport = transport;
        _tracker = tracker;
        _microphone = microphone;
        _buttons = new(navigation.NextSongInPlayList, playAgain);
        EndScreen = new(
            DismissEndScreen, microphone.SetChordInfo, Open, ShowResults, _buttons.Object);
        microphone.ObstacleChanged += EndScreen.ShowObstacle;
        SelfAssessment.OnSongSelfAssessmentDone.AddListener(ShowEndScreenFromSelfAssessment);
    }

    /// <summary>Raised after the last bar.</summary>
    public event Action? Ended;

    /// <summary>Raised with the song's URL when it counts as played.</summary>
    public event Action<string>? Completed;

    /// <summary>Raised with the current URL when the learner closes the end screen.</summary>
    public event Action<string>? Dismissed;

    /// <summary>Sets the open song, whose chords the end screen compares with what was heard.</summary>
    public IKaraokeContent Content
    {
        set => _chordsInOrder =
        [
            // The bar before the song counts in.
            .. value.Sections.Where(static bar => bar.Position >= 0).SelectMany(static bar => bar.Chords)
                .Select(static chord => chord.Id).OfType<string>(),
        ];
    }

    /// <summary>What was heard of the song. It is null if nothing was heard because the microphone can't hear; the end
    /// screen then explains why.</summary>
    private Playthrough? HeardPlaythrough => _tracker.CurrentPlaythrough is { HasJudgedChords: true } playthrough
        && (playthrough.HasHeardAnything || _microphone.IsHearing) ? playthrough : null;

    public SongSelfAssessment SelfAssessment { get; } = SongSelfAssessment.Build();

    public EndScreen EndScreen { get; }

    /// <summary>Returns whether enough of the song was played to count.</summary>
    public bool CheckForSongCompletion() =>
        SongVerdict.CountsAsPlayed(_transport.Position / _transport.Duration, _transport.PracticedShare);

    /// <summary>Ends the song. What was heard is saved only if the song counts, as it is when the learner leaves
    /// earlier.</summary>
    public void SongEnded()
    {
        _result = new(0, HeardPlaythrough?.Datapoint)
        {
            PlayedShare = _transport.PlayedShare,
            IsCounted = _transport.IsCountedAsPlayed,
            HasHeardLearner = _tracker.CurrentPlaythrough is { HasHeardLearner: true },
            Gap = _tracker.CurrentPlaythrough?.Gap ?? HearingGap.None,
            MainFault = _tracker.CurrentPlaythrough?.MainFault,
        };
        if (_result.IsCounted)
            SaveChords();
        Ended?.Invoke();
    }

    /// <summary>Counts the song as played, once each time it is played. It doesn't wait for the end, since the learner
    /// may leave at any moment.</summary>
    public void CompleteSong()
    {
        if (_transport.IsCountedAsPlayed)
            return;
        _transport.IsCountedAsPlayed = true;
        SaveChords();
        Completed?.Invoke(_navigation.SongUrl);
    }

    /// <summary>Asks the learner to rate the song. If too little of it was played, the result is shown at
    /// once.</summary>
    public void ShowSelfAssessment()
    {
        if (_result.IsCounted)
            SelfAssessment.ShowSelfAssessment();
        else
            Show(_result, isNew: true);
    }

    /// <summary>Shows a result that the learner has rated before.</summary>
    public void ShowEndScreen(SongResult result) => Show(result, isNew: false);

    public void HideEndScreen()
    {
        SelfAssessment.Hide();
        EndScreen.Hide();
    }

    /// <summary>Shows the result once the learner has rated the song, or has skipped that with 0 stars.</summary>
    public void ShowEndScreenFromSelfAssessment(int stars)
    {
        Show(_result with { Stars = stars }, isNew: true);
        SoundManager.Instance?.PlaySound("ShortCompletion");
    }

    public void DismissEndScreen()
    {
        Dismissed?.Invoke(RouterSingleton.CurrentUrl);
        TirrookeView.OnExitPressed();
    }

    private void SaveChords()
    {
        if (HeardPlaythrough is not null)
            _tracker.CompleteSong().Catch(static error => Log.Error(error));
    }

    private void Show(SongResult result, bool isNew)
    {
        _result = result;
        var song = CoreModelLocator.CoreModel.Value.TirrookeData;
        SongVerdict verdict = new(result, song.songInformation.SongName ?? "", _chordsInOrder);
        _buttons.Show(_navigation.SongUrl, _navigation.HasNextSongInPlayList, verdict.IsSuccess);
        EndScreen.Show(result, verdict, song.chordList, isNew);
        EndScreen.ShowObstacle(_microphone.Obstacle);
    }

    private void ShowResults()
    {
        if (CoreModelLocator.CoreModel.Value.TirrookeData.currentSongId is { } song)
            Open(ResultScreenView.UrlOf(song));
    }

    /// <summary>Opens another page. When the learner comes back, the song shows this result again, and plays in the
    /// same tempo.</summary>
    private void Open(string url)
    {
        _navigation.SaveCheckpoint(
            SongCheckpoint.Start with { NormalizedTempo = _transport.NormalizedTempo, Result = _result });
        _navigation.Route(url);
    }
}
