using Modules.Audio;
using Tirro.Model;

namespace Tirro.PlayAlong;

using Orvo.Core;

/// <summary>The page of a song, as its states, its controls and whoever opened it know it. Positions are
/// measures.</summary>
internal interface IKaraokeViewContent
{
    event Action<Routing>? OnAudioRouteChanged;

    event Action? OnTransportStopped;

    event Action? OnTransportStarted;

    event Action? OnPlayPressed;

    event Action? OnPausePressed;

    /// <summary>In beats a minute.</summary>
    event Action<float>? OnTempoChanged;

    event Action<float>? OnPositionChanged;

    event Action<SongStreamVersion>? OnVersionChanged;

    IKaraokeContent? Content { get; }

    Routing ActiveRouting { get; }

    ITransportControl? TransportControl { get; }

    TirrookeSceneData SceneData { get; }

    /// <summary>Changes where the song is, and how fast it goes.</summary>
    SongTransport Movement { get; }

    void TogglePause();

    void Rewind();

    void Skip();

    /// <summary>What the learner wishes to hear from now on. A song that lacks it plays another, and the wish
    /// stays.</summary>
    void HandleVocalButtonEvent(SongStreamVersion version);

    void SetLoadingState();

    void SetPlayState();

    void SetPauseState();

    void SetEndState();

    void ShowPause();

    void HidePause();

    void ShowSpinner();

    void HideSpinner();

    /// <summary>On the screen that covers the page while a song is loaded.</summary>
    void ShowErrorMessage(string text, Action? again = null);

    void OnContentLoadingBegin();

    void OnContentLoadingFailure(Action again);

    void PreparePlayer(TirrookePlayerData song);

    /// <summary>Counts the chords of the song from nothing.</summary>
    void BeginTracking(string songId);

    void RewindToStart();

    void ChangeStreamVersion(SongStreamVersion version);

    /// <summary>The song was played far enough to count.</summary>
    bool CheckForSongCompletion();

    /// <summary>Less than a measure is left.</summary>
    bool IsSongEnding { get; }

    void SongEnded();

    /// <summary>Tells once in each round that the song counts.</summary>
    void CompleteSong();

    void ShowSongSelfAssessmentScreen();

    /// <summary>How a round went that was rated before.</summary>
    void ShowEndScreen(SongResult result);

    void ShowEndScreenFromSelfAssessment(int stars);

    void HideEndScreen();

    void DismissEndScreen();

    void PlayAgain();

    bool HasNextSongInPlayList { get; }

    void NextSongInPlayList();

    void PreviousSongInPlaylist();
}
