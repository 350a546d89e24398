/*
 * Checks which usage events the app records while a simulated learner tunes, plays a song,
 * practises chords, watches a lesson and uses the chord library and strumming pages. Most tests
 * hand AssertReported a page address, a private method that acts as the learner, and the expected
 * events; AssertReported starts the app, opens the page, runs the method and compares the filtered
 * events in order. The two tests of songs that begin by themselves call Begin and search Records
 * directly. Sixty steps of Host are one second.
 */
using Support.Sounds;
using Tirro.PlayAlong;
using Tirro.Practice;
using Tirro.VideoLessons;
using Ukulele = Support.Sounds.Strum;

namespace Playing.Tests;

/// <summary>The events from tuning the first string to the last chord of a song.</summary>
public sealed class PlayingReportTests : ReportTest
{
    /// <summary>
    /// Events are matched by position, so the tuner may move to the next string only after the one
    /// before is reported in tune. The list of tuned strings grows with each pluck, from 0 to
    /// 0,1,2,3.
    /// </summary>
    [Fact]
    public void ReportsTuning() => AssertReported(
        "tune/", Tune,
        "tuner action=tuner_mode_changed tuner_mode=automatic tuning_type=Standard",
        "tuner action=string_changed active_string=0",
        "tuner action=mic_enabled tuned_string_count=0",
        "tuner action=string_in_tune tuned_strings=0",
        "tuner action=string_changed active_string=1",
        "tuner action=string_in_tune tuned_strings=0,1",
        "tuner action=string_changed active_string=2",
        "tuner action=string_in_tune tuned_strings=0,1,2",
        "tuner action=string_changed active_string=3",
        "tuner action=string_in_tune tuned_strings=0,1,2,3",
        "tuner action=instrument_tuned tuned_string_count=4",
        "streak_user_progression subtype=FirstTuningOfDay",
        "progression_xp_gained category=Routine subtype=FirstTuningOfDay value=10",
        "daily_goals_progressed value=2 complete_count=1");

    private void Tune()
    {
        // The open strings in the tuner's order, 0 to 3, as MIDI notes: G, C, E and A. The first
        // is higher than the second, so sorting them by pitch would break the expected string
        // numbers.
        foreach (var note in new[] { 67, 60, 64, 69 })
        {
            // Each pluck lasts 4.5 seconds and gets 270 steps, which is the same time at 60 steps
            // a second, so one string has sounded out before the next begins.
            Host.PlayIntoMicrophone(AdditiveString.Play(new Pluck { Note = note, Seconds = 4.5 }).WithStruckLevel(0.05));
            Host.Step(270);
        }

        // Leaves the tuner and lets another second pass before the events are read, so what is
        // recorded on leaving is compared too.
        RouterSingleton.PushUrl("home/");
        Host.Step(60);
    }

    /// <summary>
    /// Format replaces spaces in recorded values by underscores and prints an empty value as
    /// nothing after the equals sign, so "current_chord=" requires that no chord is reported yet.
    /// The second song_play must carry favorite=1, because Play marks the song as a favourite
    /// before it resumes.
    /// </summary>
    [Fact]
    public void ReportsASong() => AssertReported(
        "karaoke/101/player/?module_number=1&id=101&song=Lantern&artist=Tirro", Play,
        "daily_content_song action=enter day=1 song_id=101 song_name=Lantern artist=Tirro",
        "daily_content action=enter day=1",
        "player action=audio_route_changed audio_routing=speaker",
        "player action=seek song_id=101 song_chords=C,G7 current_chord=",
        "player action=play mic_permission=granted chord_detection_enabled=False tuning_type=standard",
        "song_play song_id=101 favorite=0 event_category=activity",
        "player action=transport_started stream=unknown",
        "player action=seek current_chord=C",
        "player action=transport_stopped",
        "player action=pause",
        "player action=favourite favorite=1",
        "player action=transport_started",
        "player action=play",
        "song_play song_id=101 favorite=1",
        "player action=transport_stopped",
        "player action=seek",
        "streak_user_progression subtype=SongPlay",
        "progression_xp_gained category=Songs subtype=SongPlay value=20",
        "streak_user_progression subtype=FirstSongOfDay",
        "progression_xp_gained category=Songs subtype=FirstSongOfDay value=10",
        "player action=karaoke_end_screen",
        "daily_goals_progressed value=2 complete_count=1",
        "song_self_assessment song_id=101 stars=3",
        "enter end_screen_panel_type=speakers_on",
        "result_screen_chord song_id=101 chords=C,G7",
        "player action=player_exited favorite=1");

    /// <summary>
    /// With mode=play_all the song starts without a click on Play. Assert.Single fails both when
    /// song_play is missing and when it is recorded twice.
    /// </summary>
    [Fact]
    public void ReportsASongThatBeginsByItself()
    {
        Begin();
        RouterSingleton.PushUrl("karaoke/101/player/?mode=play_all");
        // The pattern is also false while the page or its transport is null, so the wait can begin
        // before the page has loaded.
        Host.StepUntil(() => Host.Stage.Scenes.Find<TirrookeViewContent>() is { TransportControl.Transporting: true });
        Assert.Single(Records(), static record => record.Name == "song_play");
    }

    /// <summary>Messages such as "Three songs this week" count these events.</summary>
    [Fact]
    public void ASkippedSongIsNotReportedAsPlayed()
    {
        Begin();
        RouterSingleton.PushUrl("karaoke/101/player/?mode=play_all");
        Host.StepUntil(() => Host.Stage.Scenes.Find<TirrookeViewContent>() is { TransportControl.Transporting: true });
        // Starts from a corner of the position slider and moves slightly inwards, so the click
        // lands near the slider's end and jumps almost to the end of the song.
        Host.Click(Host.Find("Position").GetBelow<Slider>()!.Rect.WorldCorners()[3] + new Vector2(-2, 5));
        Host.WaitFor("End screen");
        // The wait above has shown that the end screen appears, so the event can't be missing just
        // because the song never ended.
        Assert.DoesNotContain(Records(), static record => record.Parameters["action"].AsText == "karaoke_end_screen");
    }

    /// <summary>
    /// The clicks account for the list in ReportsASong, so adding, removing or swapping steps here
    /// means changing that list as well.
    /// </summary>
    private void Play()
    {
        Host.StepUntil(() => Host.Stage.Scenes.Find<TirrookeViewContent>() is { TransportControl.IsLoading: false });
        Host.Step(20);
        // Taken once the song is loaded, then used to see when it plays and how far it has come.
        var transport = Host.Stage.Scenes.Find<TirrookeViewContent>()!.TransportControl!;
        Host.Click("Play");
        Host.StepQuicklyUntil(() => transport.Transporting);
        Host.Step(60);
        Host.Click("forward-10");
        Host.Step(20);
        // Play is a toggle: this click pauses the song, and the one after Favourite resumes it.
        Host.Click("Play");
        Host.Step(20);
        Host.Click("Favourite");
        Host.Step(20);
        Host.Click("Play");
        // Plays on to 70 percent, for example to second 70 of 100, before jumping to the end.
        // ASkippedSongIsNotReportedAsPlayed jumps without this and must not get
        // karaoke_end_screen.
        Host.PlayUntil(transport, 0.7f * transport.Duration);
        Host.Click(Host.Find("Position").GetBelow<Slider>()!.Rect.WorldCorners()[3] + new Vector2(-2, 5));
        Host.Step(60);
        // This answer gives the song_self_assessment event its three stars.
        Host.Click("Nailed it, start to finish");
        Host.Step(60);
        RouterSingleton.PushUrl("karaoke/101/results/");
        Host.Step(60);
    }

    /// <summary>
    /// One correct_chord is expected for each chord in the address, in the same order. A chord
    /// counted twice would shift the events after it and fail the comparison.
    /// </summary>
    [Fact]
    public void ReportsAChordPractice() => AssertReported(
        "practice/chord/1-5?chords=C,F&lesson_number=5&module_number=1&collection=module_1_1", Practise,
        "daily_content_lesson action=enter day=1 lesson=5 collection=module_1_1",
        "chord_practice_event chord=C action=correct_chord",
        "chord_practice_event chord=F action=correct_chord",
        "chord_practice_event action=practice_done",
        "streak_user_progression subtype=Lesson",
        "progression_xp_gained category=Routine subtype=Lesson value=10",
        "streak_user_progression subtype=ChordPractice",
        "progression_xp_gained category=Chords subtype=ChordPractice value=20",
        "daily_content_lesson action=complete day=1 lesson=5 collection=module_1_1",
        "daily_goals_progressed value=2 complete_count=1");

    private void Practise()
    {
        // It listens as soon as the chords are loaded.
        Host.StepUntil(() =>
            Host.Stage.Scenes.Find<ChordPracticeViewContent>() is { Value.InstrumentDefinition: not null });
        foreach (var chord in new[] { "C", "F" })
        {
            // Looks the frets up by name; First throws if the chord isn't in the table. Notes then
            // combines the frets with the open strings to get the pitches to strum.
            var frets = Ukulele.Chords.First(known => known.Name == chord).Frets;
            Host.PlayIntoMicrophone(Ukulele.Play(Ukulele.Notes(Ukulele.Standard, frets), AdditiveString.Play, 1, 1));
            Host.Step(160);
        }

        Host.StepUntil(() => Host.Stage.Scenes.Find("End of activity") is not null);
        Host.Step(60);
        Host.Click("Continue");
        Host.Step(90);
    }

    /// <summary>
    /// Three begin events are expected: the first start, the resumption after the pause, and the
    /// next lesson. The last names no parameters, so it passes for whichever video that lesson
    /// loads.
    /// </summary>
    [Fact]
    public void ReportsAVideoLesson() => AssertReported(
        "video/lesson/module_1_2.json?p=1&lesson_number=1&module_number=2&collection=module_1_2", Watch,
        "daily_content_lesson action=enter day=2 lesson=1 collection=module_1_2",
        "begin video_id=video/vimeo/2-1.avi subtitle_enabled=True activity_type=video_play",
        "paused video_id=video/vimeo/2-1.avi",
        "streak_user_progression subtype=Lesson",
        "progression_xp_gained category=Routine subtype=Lesson value=10",
        "streak_user_progression subtype=ChordVideoLesson",
        "progression_xp_gained category=Chords subtype=ChordVideoLesson value=10",
        "daily_content_lesson action=complete day=2 lesson=1 collection=module_1_2",
        "begin video_id=video/vimeo/2-1.avi",
        "daily_goals_progressed value=2 complete_count=1",
        "daily_content_lesson action=enter day=2 lesson=3 collection=module_1_2",
        "begin");

    private void Watch()
    {
        var page = Host.Stage.Scenes.Find<TirroVideoViewContent>()!.Object;
        // Inactive objects are searched too, so the controls are found even while they are hidden.
        var controls = page.GetBelow<VideoControls>(withInactive: true)!;
        Host.WaitUntil(() => controls.Player.CanPlay);
        Host.StepUntil(() => controls.Player.IsPlaying);
        Host.Step(30);
        // The video has started by itself, so the first click on this button pauses it.
        Host.Click(controls.PlayButton.Rect.WorldMiddle);
        Host.Step(30);
        // Jumps to 95 percent of the video, such as second 190 of 200, while it is paused. The
        // completion events are expected before the second begin, so the lesson needn't be watched
        // in full.
        controls.Rewind01(0.95f);
        // The jump has to finish first, so that playback resumes from the new position.
        Host.WaitUntil(() => !controls.Player.IsSeeking);
        // Waits until the video plays.
        Host.Click(controls.PlayButton.Rect.WorldMiddle);
        Host.StepUntil(() => controls.Player.IsPlaying);
        Host.Step(3);
        Host.Click("Next lesson");
        // The next video is loaded in the background.
        Host.StepUntil(() => Records().Count(static record => record.Name == "begin") == 3);
    }

    /// <summary>
    /// The first event comes from opening the library, which selects C; LookUp itself chooses only
    /// Am.
    /// </summary>
    [Fact]
    public void ReportsTheChordLibraryAndStrumming() => AssertReported(
        "chordlibrary/", LookUp,
        "chord_lib_song_select song_id=C",
        "chord_lib_song_select song_id=Am",
        "chord_lib_favorite_add song_id=Am",
        "chord_lib_favorite_remove song_id=Am",
        "strum action=started strum_id=strum-8-1 tempo=60.0 chord_sample_length_seconds=2",
        "strum action=tempo_change tempo=120.0",
        "strum action=paused",
        "strum action=started",
        "strum action=stopped strum_id=strum-8-1",
        "strum action=watch_tutorial",
        "begin");

    private void LookUp()
    {
        var chords = Host.Stage.Scenes.Find<ChordLibraryPageViewContent>()!;
        // These calls go to the page's content and not through its buttons, so the test covers the
        // events but not the clicks.
        chords.ResetChordLibrarySelectionTo("Am");
        Host.Step(20);
        chords.AddFavouriteChord();
        Host.Step(20);
        chords.RemoveFavouriteChord();
        Host.Step(20);
        RouterSingleton.PushUrl("practice/strum/8-1");
        Host.WaitFor("Watch Tutorial");
        Host.Step(60);
        Host.Click("Play");
        // The argument isn't the tempo itself: strumming starts at 60.0, and 1 is reported as
        // 120.0.
        Host.Stage.Scenes.Find<StrumPageViewContent>()!.Strumming.SetTempo(1);
        // Pauses, and the next click starts again. Strumming thus runs when the tutorial is
        // chosen, which is why a stopped event is expected before watch_tutorial.
        Host.Click("Play");
        Host.Click("Play");
        Host.Click("Watch Tutorial");
        Host.Step();
        // The page is still visible, but the video's sound must play.
        Host.PlayedSamples = [];
        // The samples were cleared after one step, so sound from before the click doesn't count.
        // In the next ten steps all samples must stay within 0.001, which shows that the strumming
        // has fallen silent.
        Host.Step(10);
        Assert.DoesNotContain(Host.PlayedSamples, static sample => Math.Abs(sample) > 0.001f);
        Host.Step(60);
        Host.StepUntil(() => Records().Any(static record => record.Name == "begin"));
    }
}
