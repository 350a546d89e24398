using Modules.Audio;
using Orvo.UI;
using Tirro.Model;

namespace Tirro.PlayAlong;

/// What counts as played, and what comes after the last bar.
internal sealed partial class TirrookeViewContent
{
    /// Of the song.
    private const float SongCompletionThreshold = 0.75f;

    private bool _progressionScheduled;

    /// Of the round that has just ended; none if nobody listened.
    private ChordHistoryDatapoint? _result;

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

    /// From the next round on.
    public void LetListen() =>
        Microphone.SetChordInfo().Then(() => EndScreen.IsHeardFromNowOn = Microphone.IsHearing);

    public void PlaySlower()
    {
        Tempo.SlowDown();
        PlayAgain();
    }

    public void ShowResults()
    {
        if (Content is not { SongId: var song })
            return;
        LeaveWayBack();
        RouterSingleton.PushUrl(ResultScreen.AddressOf(song));
    }

    /// Tells once for each time that the song was played that it counts.
    public void CompleteSong()
    {
        if (!_progressionScheduled)
            return;
        _progressionScheduled = false;
        SceneData.OnCompleteSong.Raise(_address);
    }

    /// Whoever is still learning the song has not finished it.
    private void ShowEndScreenFromSelfAssessment(int stars)
    {
        var view = Value;
        EndScreen.IsHeardFromNowOn = Microphone.IsHearing;
        WaysOn.Show(_address, HasNextSongInPlayList);
        EndScreen.Show(
            stars, view.TirrookeData.songInformation.SongName ?? "", view.TirrookeData.chordList, _result);
        if (stars > 1)
            CompleteSong();
        SoundManager.Instance?.PlaySound("ShortCompletion");
    }

    private void SongEnded()
    {
        var played = KaraokeChordTracker.CurrentChordDatapoint;
        _result = played.labels.Length > 0 ? played : null;
        if (_result is not null)
            KaraokeChordTracker.CompleteSong().Catch(static error => Log.Error(error));
        _progressionScheduled = true;
        _states?.ChangeState(_endState);
    }
}
