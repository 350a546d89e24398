/*
 * Drives the headless application with random input and stops at the first violated rule. Step
 * chooses an action through Act, lets a random number of frames pass, and asks PlayingRules for a
 * fault; at each fortieth step it goes home instead and waits for silence and a closed microphone.
 * PlayingRules watches the frames of the same host, so strums must be reported to it before they
 * sound. The random choices come from one seeded generator, and Fail adds the latest steps to its
 * message.
 */
using global::Cairnel;
using Support.Sounds;
using Tirro.Model;
using Ukulele = Support.Sounds.Strum;

namespace Support.Walk;

/// <summary>Uses the pages for playing at random: presses buttons, seeks, strums, leaves and comes back. Checks all
/// rules after each step.</summary>
internal sealed class RandomLearner
{
    private const int RememberedSteps = 12;
    private const int StepsBetweenReturns = 40;

    /// <summary>The number of frames for a page transition.</summary>
    private const int FramesOfTransition = 60;

    /// <summary>The time in which a chord or the sound of a reward fades away.</summary>
    private const int SecondsUntilSilence = 10;

    /// <summary>The number of jumps by ten seconds that are enough for each song.</summary>
    private const int JumpsToTheEnd = 9;

    /// <summary>The number of songs at the start of the pages.</summary>
    private const int Songs = 3;

    /// <summary>
    /// OpenPage draws from the first entries when it wants a song, so the songs must stay at the
    /// front and their number must match Songs.
    /// </summary>
    private static readonly string[] Pages =
    [
        "karaoke/101/player/", "karaoke/102/player/", "karaoke/103/player/",
        "practice/chord/2-2?chords=C,Am&chords=F,G7,C", "practice/chordminute/2-4?chords=C,Am",
        "practice/chordquiz/2-5?chords=C,F,G7", "practice/strum/8-1?bpm=90&chords=C,F",
        "practice/tempotrainer/8-1?bpm=80&chords=C", "practice/jam/On%20the%20porch", "video/vimeo/8-1.avi",
        "lesson/1-2?collection=module_1_1&lesson_number=2&module_number=1", "chordlibrary/",
    ];

    private static readonly (int Width, int Height)[] Windows = [(412, 892), (892, 412), (1366, 768), (360, 640)];

    /// <summary>
    /// Each name must also be in Ukulele.Chords, because Strum looks up its frets with First, which
    /// throws if nothing matches.
    /// </summary>
    private static readonly string[] Chords = ["C", "Am", "F", "G7", "G"];

    private static readonly Key[] Keys = [Key.Space, Key.Left, Key.Right, Key.Tab, Key.Enter, Key.Escape];

    private readonly HeadlessHost _host;
    private readonly Random _random;
    private readonly PlayingRules _rules;
    private readonly Queue<string> _latest = [];
    private readonly Dictionary<string, float[]> _strums = [];

    public RandomLearner(HeadlessHost host, int seed)
    {
        _host = host;
        _random = new(seed);
        _rules = new(host);
        SampleInput.IsSynchronous = true;
        host.Stage.MicrophoneConsent.IsGiven = true;
    }

    public int Steps { get; private set; }

    /// <summary>Marks all tutorials as shown.</summary>
    public static TirroModel KnowThePages(TirroModel model) => model with
    {
        TirrookeData = model.TirrookeData with
        {
            TutorialShown = true,
            StrummingTutorialShown = true,
            ChordPracticeTutorialShown = true,
            ChordMinuteTutorialShown = true,
            ChordQuizTutorialShown = true,
            TuneTutorialShown = true,
        },
    };

    /// <summary>Performs a step. Throws if a rule is violated, with the steps that led there.</summary>
    public void Step()
    {
        Steps++;
        if (Steps % StepsBetweenReturns == 0)
        {
            ReturnHome();
            return;
        }

        var what = Act();
        // The upper bounds are exclusive: 1 frame, 2 to 11, 12 to 59, or, for two draws of five,
        // 60 to 239. After a short wait the next action can fall into a page transition.
        var frames = _random.Next(5) switch
        {
            0 => 1,
            1 => _random.Next(2, 12),
            2 => _random.Next(12, 60),
            _ => _random.Next(60, 240),
        };
        // Noted before the frames pass, so that a failure in them or in the check lists this step
        // too.
        Note($"{what}, {frames} frames");
        Pass(frames);
        Check();
    }

    private string Act()
    {
        var isPlayingPage = Pages.Any(static page => page.Split('?')[0] == RouterSingleton.CurrentUrl.Split('?')[0]);
        // Away from the pages for playing, two draws of three open one, so the walk doesn't linger
        // there. An open popup is left to the other actions.
        if (!isPlayingPage && !PopupManager.Instance!.IsPopupOpen && _random.Next(3) > 0)
            return OpenPage();
        // Most errors occur while something plays.
        if (_rules.IsSongPaused && _random.Next(2) == 0)
        {
            _host.PressKey(Key.Space);
            return "play";
        }

        // Of the 23 values, 0 to 15 have a case of their own. The other seven press a button,
        // which makes that the most frequent action here.
        switch (_random.Next(23))
        {
            case 0:
                return OpenPage();
            case 1:
                RouterSingleton.GoBack();
                return "back";
            case 2:
                _ = RouterSingleton.PushUrl("tune/?navigate_back=True");
                return "to the tuner";
            case 3:
                var (width, height) = Windows[_random.Next(Windows.Length)];
                _host.Resize(width, height);
                return $"window {width} x {height}";
            case 4:
                var hasHeadphones = _random.Next(3) > 0;
                _host.ChangeOutput(hasHeadphones ? "Headphones" : "Speakers", isLoss: !hasHeadphones);
                return hasHeadphones ? "headphones" : "no headphones";
            case 5 or 6 or 7:
                return Strum(_random.Next(3) > 0 ? _rules.ShownChord : null);
            case 8 or 9:
                return Slide();
            case 10 or 11 or 12:
                var key = Keys[_random.Next(Keys.Length)];
                _host.PressKey(key);
                return $"{key}";
            case 13:
                return Rest();
            case 14:
                return ChangeMicrophone();
            case 15:
                return SkipToTheEnd();
            default:
                return Press();
        }
    }

    /// <summary>Waits. What isn't shown as playing fades away.</summary>
    private string Rest()
    {
        // The wait ends at the first check that finds something shown as playing, since sound is
        // then expected. Only if none of the ten checks finds anything must the loudspeaker be
        // silent.
        var isPlaying = false;
        for (var i = 0; i < SecondsUntilSilence && !isPlaying; i++)
        {
            Pass(60);
            isPlaying = _rules.IsShownAsPlaying;
        }

        if (!isPlaying && !_rules.IsSilent)
            Fail("Something sounds that isn't shown as playing.");
        return "rest";
    }

    /// <summary>Jumps ahead until a playing song ends. If enough of it was played, rates it.</summary>
    private string SkipToTheEnd()
    {
        // Skimming touches each remaining measure, so that the song counts as played. Without it,
        // the jumps alone may reach the end with too little played for a rating.
        if (_rules.IsSongPlaying && _random.Next(2) == 0)
            _host.SkimSong();
        for (var i = 0; i < JumpsToTheEnd; i++)
        {
            _host.PressKey(Key.Right);
            Pass(2);
        }

        Pass(FramesOfTransition);
        if (Shown<Button>().Find(static button => button.Object.Name == "Getting there") is { } answer)
            _host.Click(answer.Object.Rect.WorldMiddle);
        return "to the end";
    }

    private string ChangeMicrophone()
    {
        // A muted or missing microphone is restored first, with both settings at once, so muting
        // and unplugging don't add up.
        if (_host.IsMicrophoneMuted || !_host.HasMicrophone)
        {
            _host.IsMicrophoneMuted = false;
            _host.HasMicrophone = true;
            return "microphone on";
        }

        if (_random.Next(2) == 0)
        {
            _host.IsMicrophoneMuted = true;
            return "microphone muted";
        }

        _host.UnplugMicrophone();
        return "microphone unplugged";
    }

    private string OpenPage()
    {
        // Half the draws are limited to the songs and the other half take any of the twelve pages,
        // so a song comes up in 1/2 + 1/2 x 3/12, or five of eight cases.
        var page = Pages[_random.Next(_random.Next(2) == 0 ? Songs : Pages.Length)];
        _ = RouterSingleton.PushUrl(page);
        return page;
    }

    private string Press()
    {
        var buttons = Shown<Button>();
        if (buttons.Count == 0)
            return "nothing to press";
        var button = buttons[_random.Next(buttons.Count)];
        var name = button.Object.Name;
        _host.Click(button.Object.Rect.WorldMiddle);
        return $"press \"{name}\"";
    }

    private string Slide()
    {
        var sliders = Shown<Slider>();
        if (sliders.Count == 0)
            return "nothing to slide";
        var slider = sliders[_random.Next(sliders.Count)];
        var corners = slider.Rect.WorldCorners();
        var name = slider.Object.Name;
        // Both points lie on the diagonal between opposite corners, so the slide suits a
        // horizontal and a vertical slider alike and stays within its bounds.
        var from = Vector2.Lerp(corners[0], corners[2], _random.NextSingle());
        var to = Vector2.Lerp(corners[0], corners[2], _random.NextSingle());
        _host.Press(from);
        Pass(_random.Next(1, 20));
        _host.MoveTo(to);
        Pass(_random.Next(1, 20));
        _host.Release(to);
        return $"slide \"{name}\"";
    }

    private string Strum(string? chord)
    {
        // A chord without known frets is replaced as well, so the returned text names the chord
        // that was really played.
        if (chord is null || !Ukulele.Chords.Any(known => known.Name == chord))
            chord = Chords[_random.Next(Chords.Length)];
        if (!_strums.TryGetValue(chord, out var sound))
        {
            var frets = Ukulele.Chords.First(known => known.Name == chord).Frets;
            sound = Ukulele.Play(Ukulele.Notes(Ukulele.Standard, frets), AdditiveString.Play, 2, seed: 1);
            _strums[chord] = sound;
        }

        // The rules report a chord that counts more than 240 frames after the last noted strum, so
        // this one is noted before its sound starts.
        _rules.NoteStrum();
        _host.PlayIntoMicrophone(sound);
        return $"strum {chord}";
    }

    /// <summary>Returns the controls that aren't covered by anything.</summary>
    private List<T> Shown<T>() where T : Control
    {
        // Pass runs frames without drawing, so the page is captured before the renderer is asked
        // what lies where.
        _host.Capture();
        var renderer = _host.Stage.Renderer;
        // Only the middle is tested, which is also the point at which buttons are clicked. A hit
        // on a part inside the control counts too, because GetAbove leads from that part up to the
        // control.
        return _host.Stage.Scenes.FindAll<T>().FindAll(control =>
            control.ActiveAndEnabled && renderer.HitTest(control.Object.Rect.WorldMiddle)?.Object.GetAbove<T>() == control);
    }

    private void ReturnHome()
    {
        Note("home");
        // The limit grows with the bookmarks: with 3 of them, 14 attempts are made, and the
        // fifteenth check fails.
        var tries = 2 * RouterSingleton.Bookmark.Count + 8;
        while (RouterSingleton.CurrentUrl != "home/" || PopupManager.Instance!.IsPopupOpen)
        {
            if (tries-- == 0)
                Fail($"There is no way back from {RouterSingleton.CurrentUrl}.");
            var ways = Shown<Button>().FindAll(static button => button.Object.Name is "back" or "close");
            if (ways.Count > 0 && _random.Next(2) == 0)
                _host.Click(ways[0].Object.Rect.WorldMiddle);
            else
                _host.PressKey(Key.Escape);
            Pass(FramesOfTransition);
        }

        Check();
        CheckRest();
    }

    /// <summary>At home the microphone is off, and soon nothing sounds any more.</summary>
    private void CheckRest()
    {
        for (var i = 0; i < SecondsUntilSilence && (!_rules.IsSilent || _host.IsMicrophoneOpen); i++)
            Pass(60);
        if (!_rules.IsSilent || _host.IsMicrophoneOpen)
            Fail($"At home the sound is {(_rules.IsSilent ? "off" : "on")}, the microphone is open: {_host.IsMicrophoneOpen}.");
    }

    private void Pass(int frames)
    {
        for (var i = 0; i < frames; i++)
            _host.StepWithoutDrawing();
    }

    private void Check()
    {
        // FindFault also drains the logged exceptions and compares the progress with that of its
        // previous call, so it changes state and runs once for each step.
        if (_rules.FindFault() is { } fault)
            Fail(fault);
    }

    private void Note(string step)
    {
        _latest.Enqueue($"{RouterSingleton.CurrentUrl}: {step}");
        if (_latest.Count > RememberedSteps)
            _latest.Dequeue();
    }

    private void Fail(string fault) => throw new InvalidOperationException(
        $"Step {Steps}: {fault}\n  {string.Join("\n  ", _latest)}\n  now {RouterSingleton.CurrentUrl}");
}
