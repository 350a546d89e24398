/*
 * Turns what happens on the play-along page into analytics events. Subscribe creates an instance
 * for a page and attaches handlers to the page, its microphone and its end screen; these handlers
 * hold the instance from then on. Player actions go through Track, which builds a
 * KaraokePlayerEvent from the state of the page and the model at that moment, lets AddSongDetails
 * fill in the shared fields, and sends it within LogErrors. The reports on the rating, the end
 * screen's panels and the score are static, and take their data from arguments or the model.
 */
using Modules.Audio;
using Modules.Geo;
using Orvo.Core.Utility;
using Orvo.Remoting.Analytics;
using Tirro.Events.Karaoke;
using Tirro.Model;
using static Tirro.Events.Karaoke.EndScreenBaseEvent;

namespace Tirro.PlayAlong;

/// <summary>Reports events while a song is played.</summary>
internal sealed class TirrookeAnalytics
{
    private readonly TirrookeViewContent _page;

    private TirrookeAnalytics(TirrookeViewContent page) => _page = page;

    /// <summary>The application's model. The page's own is already gone when it is reported that the learner has
    /// left.</summary>
    private static TirroModel Model => CoreModelLocator.CoreModel.Value;

    /// <summary>
    /// Looked up again for each event, so a report carries the version preferred at that moment. A
    /// value without a name here is sent as "unknown"; without that case the switch would throw,
    /// and LogErrors would drop the whole event.
    /// </summary>
    private static string Stream => Model.TirrookeData.StreamVersioPreference switch
    {
        SongStreamVersion.BandFull => "vocals",
        SongStreamVersion.BandNoVocals => "no_vocals",
        SongStreamVersion.PracticeFull => "simplified_full",
        SongStreamVersion.PracticeNoGuitars => "simplified_no_guitars",
        SongStreamVersion.PracticeNoUkukeles => "simplified_no_ukuleles",
        _ => "unknown",
    };

    /// <summary>
    /// Call it once for each page. A second call would attach another instance, and each action
    /// would be reported twice.
    /// </summary>
    public static void Subscribe(TirrookeViewContent page)
    {
        TirrookeAnalytics reports = new(page);
        page.OnPlayPressed += reports.DidPressPlay;
        page.OnPausePressed += reports.DidPressPause;
        page.OnTempoChanged += _ => reports.Track("tempo_change");
        page.OnPositionChanged += _ => reports.Track("seek");
        page.OnVersionChanged += _ => reports.Track("stream_change");
        page.OnTransportStopped += reports.DidTransportStop;
        page.OnTransportStarted += reports.DidTransportStart;
        page.OnAudioRouteChanged += _ => reports.Track("audio_route_changed");
        page.OnCorrectChord += reports.DidPlayCorrectChord;
        page.OnFavourite += reports.DidPressFavourite;
        page.OnUnfavourite += () => reports.Track("unfavourite");
        page.OnPlayerExited += reports.DidExitPlayer;
        page.OnTutorialDone += reports.DidFinishOnboarding;
        var microphone = page.Follower.Microphone;
        microphone.OnChordInfoPressed += reports.DidOpenChordDetectionInfo;
        microphone.OnMicRequestPopUp += reports.DidOpenMicPermissionPopup;
        microphone.OnMicAllowed += reports.DidAllowMic;
        // Runs after DidAllowMic, so a grant while the end screen is open sends both "allow_mic"
        // and the PermissionGranted panel. At other times only the first is sent.
        microphone.OnMicAllowed += () =>
        {
            if (page.Ending.EndScreen.Object.Active)
                OnEndScreenMicrophonePermissonGranted();
        };
        microphone.OnMicDenied += reports.DidDenyMic;
        page.Ending.Ended += () =>
        {
            // Workflows count the learner's songs by this event.
            if (page.SongTransport.IsCountedAsPlayed)
                reports.OnEndScreenShown();
        };
        page.Ending.SelfAssessment.OnSongSelfAssessed.AddListener(OnSongSelfAssessment);
        page.Ending.SelfAssessment.OnSongSelfAssessmentDone.AddListener(_ => reports.ReportHearingObstacle());
        page.Ending.EndScreen.Results.ShowEndScreenAnalytics.AddListener(OnEndScreenShowAnalytics);
    }

    public void DidPressPlay()
    {
        Track("play");
        // Pressing play sends a second event, whose details hold just the position, duration,
        // tempo and locale. Track catches its own errors, so a failure there doesn't keep this
        // event from being sent.
        LogErrors(() =>
        {
            var details = DescribeTransport(_page.TransportControl);
            details["locale"] = Geo.LastResolvedCountry;
            Analytics.Track(AddSongDetails(new SongEvent(), EventCategory.Activity, details));
        }, "[TirrookeAnalytics] Could not send event due to ");
    }

    public void DidPressPause() => Track("pause");

    public void DidTransportStop() => Track("transport_stopped");

    public void DidTransportStart() => Track("transport_started");

    public void DidPlayCorrectChord() => Track("correct_chord");

    public void DidPressFavourite() => Track("favourite");

    public void DidExitPlayer() => Track("player_exited");

    public void DidFinishOnboarding() => Track("onboarding_done");

    public void DidOpenChordDetectionInfo() => Track("open_chord_detection_info");

    public void DidOpenMicPermissionPopup() => Track("open_mic_permission_popup");

    public void DidAllowMic()
    {
        Track("allow_mic");
        Analytics.SetProperty("mic_allowed", "true");
    }

    public void DidDenyMic()
    {
        Track("deny_mic");
        Analytics.SetProperty("mic_allowed", "false");
    }

    public void OnEndScreenShown() => Track("karaoke_end_screen");

    public static void OnSongSelfAssessment(string song, int stars) =>
        Analytics.Track(new Events.Karaoke.SongSelfAssessmentEvent { SongId = song, Stars = stars });

    public static void OnEndScreenMicrophoneOn() => DidEnterEndScreen(EndScreenPanel.MicrophonePermission);

    public static void OnEndScreenMicrophonePermissonGranted() => DidEnterEndScreen(EndScreenPanel.PermissionGranted);

    public static void OnEndScreenSpeakersOn() => DidEnterEndScreen(EndScreenPanel.SpeakersOn);

    private static void DidEnterEndScreen(EndScreenPanel panel) =>
        Analytics.Track(new EndScreenEvent { EndScreenPanelType = panel });

    /// <summary>Reports why the learner can't be heard, if so, when the end screen has opened.</summary>
    private void ReportHearingObstacle()
    {
        // While the microphone is tracking there is no obstacle to report. Otherwise the
        // permission decides: if it is granted, the speakers are given as the reason, and in any
        // other state the missing permission is.
        if (_page.Follower.Microphone.IsTracking)
            return;
        if (_page.MicrophonePermissionState == PermissionState.Granted)
            OnEndScreenSpeakersOn();
        else
            OnEndScreenMicrophoneOn();
    }

    /// <summary>
    /// No page is at hand here, so the song's id comes from the model, whereas AddSongDetails takes
    /// it from the page's content.
    /// </summary>
    public static void OnEndScreenShowAnalytics(string result) => Analytics.Track(new EndScreenResultEvent
    {
        EndScreenPanelType = EndScreenPanel.Score, SongId = Model.TirrookeData.currentSongId, ScoreData = result,
    });

    /// <summary>
    /// The whole event is built inside the lambda, so an exception while reading the page or the
    /// model is logged too, and costs only this event.
    /// </summary>
    private void Track(string action) => LogErrors(() =>
    {
        var permission = _page.MicrophonePermissionState;
        var route = Model.TirrookeData.route;
        // Chord detection counts as enabled only with permission and a route other than the
        // speaker: Granted with Speaker gives "False". Without a LayoutManager the comparison with
        // Portrait fails, so the orientation is sent as landscape.
        Analytics.Track(AddSongDetails(
            new KaraokePlayerEvent
            {
                Action = action, MicPermission = permission, AudioRouting = route, Stream = Stream,
                ChordDetectionEnabled = (permission == PermissionState.Granted && route != Routing.Speaker).ToString(),
                TuningType = Model.InstrumentDefinitionData.UkuleleTuning.ToString().ToLowerInvariant(),
                // The misspelling stays, since existing reports filter by it.
                DeviceOrientation = LayoutManager.Instance?.Orientation.Value == Orientations.Portrait
                    ? "portait" : "landscape",
                CurrentChord = _page.LastChord,
            },
            EventCategory.TirroPage, DescribePlayer(action)));
    });

    /// <summary>
    /// Builds the details that AddSongDetails stores as JSON text. Some repeat fields of the event
    /// in another form: the tuning keeps its case here, but is lowercase in TuningType. Without a
    /// transport or content the keys stay, with null as their value.
    /// </summary>
    private JsonNode DescribePlayer(string action)
    {
        var transport = _page.TransportControl;
        var details = JsonNode.Object(("action", action));
        // Copied one by one, so that position, duration and tempo lie beside the other details and
        // not in a nested object.
        foreach (var (name, value) in DescribeTransport(transport).Members)
            details[name] = value;
        details["normalized_tempo"] = _page.Content is { } content ? content.NormalizedTempo : JsonNode.Null();
        details["stream"] = Stream;
        details["mic_permission"] = _page.MicrophonePermissionState.ToString();
        details["is_transporting"] = transport is null ? JsonNode.Null() : transport.Transporting;
        details["is_loading"] = transport is null ? JsonNode.Null() : transport.IsLoading;
        details["is_counting"] = transport is null ? JsonNode.Null() : transport.Counting;
        details["tuning"] = Model.InstrumentDefinitionData.UkuleleTuning.ToString();
        details["locale"] = Geo.LastResolvedCountry;
        // Null means that there is no transport, and 0 also covers a song that is loading or has
        // no length yet, which avoids a division by zero. Position 12 of 48 gives 25.
        details["percentage"] = transport is null ? JsonNode.Null()
            : transport.IsLoading || transport.Duration <= 0 ? 0
            : transport.Position * 100 / transport.Duration;
        details["audio_routing"] = Model.TirrookeData.route.ToString();
        return details;
    }

    private static JsonNode DescribeTransport(ITransport? transport) => JsonNode.Object(
        ("position", transport is null ? JsonNode.Null() : transport.Position),
        ("duration", transport is null ? JsonNode.Null() : transport.Duration),
        ("tempo", transport is null ? JsonNode.Null() : transport.Tempo));

    /// <summary>
    /// Fills in the given report and returns the same object, so that the call can stand inside
    /// Analytics.Track. It serves both SongEvent and KaraokePlayerEvent. The song's id is null
    /// while the page has no content.
    /// </summary>
    private SongPlayEvent AddSongDetails(SongPlayEvent report, EventCategory category, JsonNode details)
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

    /// <summary>Sends a report. An error there is only logged, so that it doesn't disturb the song.</summary>
    private static void LogErrors(Action report, string message = "")
    {
        try
        {
            report();
        }
        catch (Exception error)
        {
            // Joining the exception to the text logs its type, message and stack trace, even for
            // Track, which passes no message.
            Log.Error(message + error);
        }
    }
}
