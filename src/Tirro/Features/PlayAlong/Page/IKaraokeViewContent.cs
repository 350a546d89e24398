using Modules.Audio;

namespace Tirro.PlayAlong;

/// <summary>The play-along page, as its states and controls see it. Positions are in measures.</summary>
internal interface IKaraokeViewContent
{
    event Action<Routing>? OnAudioRouteChanged;

    event Action? OnTransportStopped;

    event Action? OnTransportStarted;

    event Action? OnPlayPressed;

    event Action? OnPausePressed;

    /// <summary>Raised with the new tempo, in beats a minute.</summary>
    event Action<float>? OnTempoChanged;

    event Action<float>? OnPositionChanged;

    event Action<SongStreamVersion>? OnVersionChanged;

    IKaraokeContent? Content { get; }

    Routing ActiveRouting { get; }

    ITransportControl? TransportControl { get; }

    TirrookeSceneData SceneData { get; }

    /// <summary>Changes the position and the tempo of the song.</summary>
    SongTransport SongTransport { get; }

    void TogglePause();

    void Rewind();

    void Skip();

    /// <summary>Saves which version of the sound the learner wants to hear. Songs that lack it play another
    /// one.</summary>
    void HandleVocalButtonEvent(SongStreamVersion version);

    void SetLoadingState();

    void SetPlayState();

    void SetPauseState();

    void SetEndState();

    void ShowPause();

    void HidePause();

    void ShowSpinner();

    void HideSpinner();

    /// <summary>Shows an error on the loading screen, with a button to try again unless <paramref name="retry"/> is
    /// null.</summary>
    void ShowErrorMessage(string text, Action? retry = null);

    /// <summary>Closes the open song while the next one loads.</summary>
    void OnContentLoadingBegin();

    void OnContentLoadingFailure(Action retry);

    void PreparePlayer(TirrookePlayerData song);

    /// <summary>Starts to count the song's chords from zero.</summary>
    void BeginTracking(string songId);

    void RewindToStart();

    void ChangeStreamVersion(SongStreamVersion version);

    /// <summary>Returns whether enough of the song was played to count.</summary>
    bool CheckForSongCompletion();

    /// <summary>Whether less than a measure is left.</summary>
    bool IsSongEnding { get; }

    void SongEnded();

    /// <summary>Counts the song as played, once each time it is played.</summary>
    void CompleteSong();

    void ShowSongSelfAssessmentScreen();

    /// <summary>Shows a result that the learner has rated before.</summary>
    void ShowEndScreen(SongResult result);

    void ShowEndScreenFromSelfAssessment(int stars);

    void HideEndScreen();

    void DismissEndScreen();

    void PlayAgain();

    bool HasNextSongInPlayList { get; }

    void NextSongInPlayList();

    void PreviousSongInPlaylist();
}
