using Modules.Audio;
using Modules.Geo;
using Orvo.Core.Utility;
using Orvo.Remoting.Analytics;
using Tirro.Events.Karaoke;
using Tirro.Model;
using static Tirro.Events.Karaoke.EndScreenBaseEvent;

namespace Tirro.PlayAlong;

using Orvo.Core;

/// <summary>Reports what happens while a song is played, and how it went.</summary>
internal sealed class TirrookeAnalytics
{
    private readonly TirrookeViewContent _page;

    private TirrookeAnalytics(TirrookeViewContent page) => _page = page;

    /// <summary>The page has let go of its own view of it when it reports that it was left.</summary>
    private static TirroModel Model => CoreModelLocator.CoreModel.Value;

    private static string Stream => Model.TirrookeData.StreamVersioPreference switch
    {
        SongStreamVersion.BandFull => "vocals",
        SongStreamVersion.BandNoVocals => "no_vocals",
        SongStreamVersion.PracticeFull => "simplified_full",
        SongStreamVersion.PracticeNoGuitars => "simplified_no_guitars",
        SongStreamVersion.PracticeNoUkukeles => "simplified_no_ukuleles",
        _ => "unknown",
    };

    public static void Follow(TirrookeViewContent page)
    {
        TirrookeAnalytics reports = new(page);
        page.OnPlayPressed += reports.DidPressPlay;
        page.OnPausePressed += () => reports.Track("pause");
        page.OnTempoChanged += _ => reports.Track("tempo_change");
        page.OnPositionChanged += _ => reports.Track("seek");
        page.OnVersionChanged += _ => reports.Track("stream_change");
        page.OnTransportStopped += () => reports.Track("transport_stopped");
        page.OnTransportStarted += () => reports.Track("transport_started");
        page.OnAudioRouteChanged += _ => reports.Track("audio_route_changed");
        page.OnCorrectChord += () => reports.Track("correct_chord");
        page.OnFavourite += () => reports.Track("favourite");
        page.OnUnfavourite += () => reports.Track("unfavourite");
        page.OnPlayerExited += () => reports.Track("player_exited");
        page.OnTutorialDone += () => reports.Track("onboarding_done");
        var microphone = page.Follower.Microphone;
        microphone.OnChordInfoPressed += () => reports.Track("open_chord_detection_info");
        microphone.OnMicRequestPopUp += () => reports.Track("open_mic_permission_popup");
        microphone.OnMicAllowed += () => reports.DidAnswerMic(isAllowed: true);
        microphone.OnMicDenied += () => reports.DidAnswerMic(isAllowed: false);
        page.Ending.Ended += () => reports.Track("karaoke_end_screen");
        page.Ending.SelfAssessment.OnSongSelfAssessed.AddListener(static (song, stars) =>
            Analytics.Track(new Events.Karaoke.SongSelfAssessmentEvent { SongId = song, Stars = stars }));
        page.Ending.SelfAssessment.OnSongSelfAssessmentDone.AddListener(_ => reports.TellWhatIsMissing());
        page.Ending.EndScreen.Results.ShowEndScreenAnalytics.AddListener(reports.OnEndScreenShowAnalytics);
    }

    private void DidPressPlay()
    {
        Track("play");
        Guard(() =>
        {
            var details = Details(_page.TransportControl);
            details["locale"] = Geo.LastResolvedCountry;
            Analytics.Track(Fill(new SongEvent(), EventCategory.Activity, details));
        }, "[TirrookeAnalytics] Could not send event due to ");
    }

    private void DidAnswerMic(bool isAllowed)
    {
        Track(isAllowed ? "allow_mic" : "deny_mic");
        Analytics.SetProperty("mic_allowed", isAllowed ? "true" : "false");
        if (isAllowed && _page.Ending.EndScreen.Object.Active)
            Analytics.Track(new EndScreenEvent { EndScreenPanelType = EndScreenPanel.PermissionGranted });
    }

    /// <summary>The end screen is there by now. Without a score it tells what is missing for one.</summary>
    private void TellWhatIsMissing()
    {
        if (!_page.Follower.Microphone.IsTracking)
            Analytics.Track(new EndScreenEvent
            {
                EndScreenPanelType = _page.MicrophonePermissionState == PermissionState.Granted
                    ? EndScreenPanel.SpeakersOn : EndScreenPanel.MicrophonePermission,
            });
    }

    private void OnEndScreenShowAnalytics(string result) => Analytics.Track(new EndScreenResultEvent
    {
        EndScreenPanelType = EndScreenPanel.Score, SongId = Model.TirrookeData.currentSongId, ScoreData = result,
    });

    private void Track(string action) => Guard(() =>
    {
        var (permission, route) = (_page.MicrophonePermissionState, Model.TirrookeData.route);
        Analytics.Track(Fill(
            new KaraokePlayerEvent
            {
                Action = action, MicPermission = permission, AudioRouting = route, Stream = Stream,
                ChordDetectionEnabled = (permission == PermissionState.Granted && route != Routing.Speaker).ToString(),
                TuningType = Model.InstrumentDefinitionData.UkuleleTuning.ToString().ToLowerInvariant(),
                // It has been written like this from the first day on, and reports go by it.
                DeviceOrientation = LayoutManager.Instance?.Orientation.Value == Orientations.Portrait
                    ? "portait" : "landscape",
                CurrentChord = _page.LastChord,
            },
            EventCategory.TirroPage, PlayerDetails(action)));
    });

    private JsonNode PlayerDetails(string action)
    {
        var transport = _page.TransportControl;
        var details = JsonNode.Object(("action", action));
        foreach (var (name, value) in Details(transport).Members)
            details[name] = value;
        details["normalized_tempo"] = _page.Content is { } content ? content.NormalizedTempo : JsonNode.Null();
        details["stream"] = Stream;
        details["mic_permission"] = _page.MicrophonePermissionState.ToString();
        details["is_transporting"] = transport is null ? JsonNode.Null() : transport.Transporting;
        details["is_loading"] = transport is null ? JsonNode.Null() : transport.IsLoading;
        details["is_counting"] = transport is null ? JsonNode.Null() : transport.Counting;
        details["tuning"] = Model.InstrumentDefinitionData.UkuleleTuning.ToString();
        details["locale"] = Geo.LastResolvedCountry;
        details["percentage"] = transport is null ? JsonNode.Null()
            : transport.IsLoading || transport.Duration <= 0 ? 0
            : transport.Position * 100 / transport.Duration;
        details["audio_routing"] = Model.TirrookeData.route.ToString();
        return details;
    }

    private static JsonNode Details(ITransport? transport) => JsonNode.Object(
        ("position", transport is null ? JsonNode.Null() : transport.Position),
        ("duration", transport is null ? JsonNode.Null() : transport.Duration),
        ("tempo", transport is null ? JsonNode.Null() : transport.Tempo));

    private SongPlayEvent Fill(SongPlayEvent report, EventCategory category, JsonNode details)
    {
        report.SongId = _page.Content?.SongId;
        report.SongChords = string.Join(',', Model.TirrookeData.chordList);
        report.Favorite = _page.IsFavourite;
        report.ActivityTimestamp = Stage.Running.Clock.LocalNow.DateTime;
        report.ActivityType = ActivityType.SongPlay;
        report.EventCategory = category;
        report.SongDetails = details.ToJson();
        return report;
    }

    /// <summary>A report that can't be made must not disturb the song.</summary>
    private static void Guard(Action report, string message = "")
    {
        try
        {
            report();
        }
        catch (Exception error)
        {
            Log.Error(message + error);
        }
    }
}
