using Modules.Audio;
using Orvo.UI;

namespace Tirro.PlayAlong;

/// What counts as played, and what comes after the last bar.
internal sealed partial class TirrookeViewContent
{
    /// Of the song.
    private const float SongCompletionThreshold = 0.75f;

    private string _progressionUrl = "";
    private bool _progressionScheduled;

    public required SongSelfAssessment SelfAssessment { get; init; }

    public required EndScreen EndScreen { get; init; }

    public required WaysOn WaysOn { get; init; }

    /// Less than a measure is left.
    private bool IsSongEnding => Content?.Transport is { } transport && transport.Duration - SongPosition < 1;

    public void FollowSong()
    {
        if (SongPosition > Content?.Transport.Duration * SongCompletionThreshold)
            _progressionScheduled = true;
        if (IsSongEnding)
            SongEnded();
    }

    public void PlayAgain()
    {
        if (Content is not { } content)
            return;
        BeginTracking(content.SongId);
        RewindToStart();
        SetPlayState();
        OnPlayPressed?.Invoke();
    }

    public void ShowResults()
    {
        if (Content is { SongId: var song })
            RouterSingleton.PushUrl(ResultScreen.AddressOf(song));
    }

    /// Tells once for each time that the song was played that it counts.
    public void CompleteSong()
    {
        if (!_progressionScheduled)
            return;
        _progressionScheduled = false;
        SceneData.OnCompleteSong.Raise(_progressionUrl);
    }

    /// Whoever is still learning the song has not finished it.
    private void ShowEndScreenFromSelfAssessment(int stars)
    {
        var view = Value;
        WaysOn.HasNextSong = HasNextSongInPlayList;
        EndScreen.Show(
            stars, view.TirrookeData.songInformation.SongName ?? "", view.TirrookeData.chordList,
            Microphone.IsTracking ? view.ChordHistoryData.GetHistory(1).FirstOrDefault() : null);
        if (stars > 1)
            CompleteSong();
        SoundManager.Instance?.PlaySound("ShortCompletion");
    }

    private void SongEnded()
    {
        KaraokeChordTracker.CompleteSong().Catch(static error => Log.Error(error));
        _progressionScheduled = true;
        _states?.ChangeState(_endState);
    }
}
