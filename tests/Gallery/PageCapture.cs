using Backend;
using Modules.Audio;
using Tirro;
using Tirro.Challenge;
using Tirro.Learn;
using Tirro.Model;
using Tirro.Onboarding;
using Tirro.Shell;
using Tirro.Streak;
using Tirro.Tuner;

namespace Gallery;

/// <summary>Opens the pages of the application without a window, and saves pictures of them in several sizes.</summary>
internal static class PageCapture
{
    /// <summary>The name of the onboarding's picture.</summary>
    private const string Welcome = "welcome";

    private static readonly (string Name, string Address)[] Pages =
    [
        ("home", "home/"), ("path", "learn/"), ("module", "learn/module_1_1.json"),
        ("courses", "learn/courses.json"), ("songs", "play/"), ("songs-found", "play/?tag=singalong&m=minimized"),
        ("songs-missing", "play/?q=zzz&m=minimized"), ("playlists", "play/playlists"),
        ("favourites", "play/favorites"), ("practice", "practicepage/"),
        ("song", "karaoke/101/player/"), ("song-picked", "karaoke/122/player/"),
        ("results", "karaoke/102/results/"), ("song-strum", "karaoke/102/strum/"),
        ("song-chords", "karaoke/102/chords/"),
        ("song-missing", "karaoke/999/player/"),
        ("tuner", "tune/"), ("tunings", "settings/tuning/"), ("library", "chordlibrary/"),
        ("chord", "practice/chord/m1?chords=C,Am,F"), ("minute", "practice/chordminute/?chords=C,G7"),
        ("quiz", "practice/chordquiz/m1?chords=C,Am,F"),
        ("strum", "practice/strum/8-1?bpm=60"), ("tempo", "practice/tempotrainer/8-1?bpm=60"),
        ("jams", "practice/jam/"), ("jam", "practice/jam/On the porch"),
        ("video", "video/lesson/module_1_1.json?p=1"), ("chord-video", "video/?id=101"),
        ("ear", "eartraining/"), ("echo", "eartraining/echo/"), ("profile", "profile/"),
        ("diploma", "diploma/basics"), ("streak", "streak/"), ("goal", "streak/goal/"),
        ("reminders", "streak/reminders/"), ("challenge", "challenge/"), ("settings", "settings/"),
        ("account", "account/"), ("login", "account/loginEmail"), ("shop", "shop/"), ("menu", "menu/"),
    ];

    /// <summary>Popups and layers above a page, with the actions that open them.</summary>
    private static readonly (string Name, string Address, Action<HeadlessHost> Open)[] Popups =
    [
        ("filters", "play/", static host => host.Click("filter")),
        ("song-menu", "karaoke/101/player/", static host => host.Click("three-dots")),
        ("song-one-chord", "karaoke/104/player/", static host => PlaySong(host)),
        ("song-wordless", "karaoke/130/player/", static host => PlaySong(host)),
        ("library-open", "chordlibrary/", static host =>
        {
            // The greeting only comes once.
            if (PopupManager.Instance is { IsPopupOpen: true })
                host.Click("Look one up");
        }),
        ("echo-lesson", "eartraining/echo/", static host => host.Click("Let's play")),
        ("diploma-name", "diploma/basics", CompleteDiplomaChecklist),
        ("certificate", "diploma/basics", static host =>
        {
            CompleteDiplomaChecklist(host);
            host.Click("As it should appear on the diploma");
            host.Type("Noa");
            host.Click("name@example.com");
            host.Type("noa@example.com");
            host.Step(5);
            host.Click("Claim my diploma");
            host.Step(200);
        }),
        ("tuned", "tune/", static host =>
            TunerToPlayPopup.Offer(host.Stage.Scenes.Find<TunePageViewContent>()!).LogErrors()),
        ("chests", "home/", static _ => DailyChallengeManager.Instance?.ShowDailyChallengeUpdatePopup()),
        ("streak-continued", "home/", static _ => StreakPopup.OpenPopup(128)),
        ("module-completed", "learn/", static _ => ModuleCompletedPopup.OpenModuleCompletedPopup(JsonNode.Parse(
            """
            {
              "title": "Module 1 complete!", "body": "You can do this now:", "continue_link": "learn/",
              "button_text": "Next module", "diploma_id": "basics",
              "bullets": ["Hold and tune your ukulele", "Play C", "Keep four steady beats"]
            }
            """))),
        // After a song come questions and prizes, which would cover other pages.
        ("rating", "karaoke/130/player/", static host =>
        {
            PlaySong(host);
            host.SkimSong();
        }),
        ("song-end", "karaoke/110/player/", static host =>
        {
            PlaySong(host);
            host.SkimSong();
            host.Step(90);
            host.Click("Getting there");
            host.Step(150);
        }),
    ];

    public static void Save(string folder, (int Width, int Height)[] sizes, string[] wanted)
    {
        Directory.CreateDirectory(folder);
        if (wanted is not [Welcome] && Array.Find(wanted, static page => !IsKnown(page)) is { } unknown)
            throw new ArgumentException($"There is no page \"{unknown}\". An address has a slash, such as \"shop/\".");
        using HeadlessHost host = new(sizes[0].Width, sizes[0].Height) { HasPendingWork = static () => true };
        if (wanted is [Welcome])
        {
            using Cloud first = new(new(Path.Combine(host.Folders.Data, "cloud.db"), host.Folders.Data)
            {
                ContentFolder = host.Folders.Content,
            });
            Startup.Begin(host.Stage, first);
            host.StepUntil(() => host.Stage.Scenes.Find<OnboardingPage>() is not null);
            host.Step(120);
            Save(host, Path.Combine(folder, Welcome), sizes);
            host.Click("Let's begin");
            host.Step(120);
            Save(host, Path.Combine(folder, Welcome + "-question"), sizes);
            return;
        }

        using var cloud = Rehearsal.OpenCloudWithoutOnboarding(host);
        Rehearsal.StartApplication(host, cloud);
        host.StepUntil(static () => ActivityDataManager.Instance?.ActivityNodes is not null);
        CompleteFirstModules();
        host.Step(2);
        foreach (var (name, address) in wanted.Length == 0 ? Pages : FindPages(wanted))
        {
            RouterSingleton.PushUrl(address);
            host.Step(150);
            while (host.Stage.Scenes.Find<PopupTutorials>() is { IsRunning: true } explanation)
            {
                explanation.NextStep();
                host.Step(60);
            }

            Save(host, Path.Combine(folder, name), sizes);
        }

        foreach (var (name, address, open) in Popups.Where(popup => wanted.Length == 0 || wanted.Contains(popup.Name)))
        {
            RouterSingleton.PushUrl(address);
            host.Step(150);
            open(host);
            host.Step(60);
            Save(host, Path.Combine(folder, name), sizes);
            host.PressKey(Key.Escape);
            host.Step(60);
        }
    }

    private static void PlaySong(HeadlessHost host)
    {
        AudioRouting.IsWearingHeadphones = true;
        host.Click("Play");
        host.Step(400);
    }

    private static bool IsKnown(string page) =>
        page.Contains('/') || Pages.Any(known => known.Name == page) || Popups.Any(known => known.Name == page);

    /// <summary>Returns the pages with these names or addresses.</summary>
    private static IEnumerable<(string Name, string Address)> FindPages(string[] wanted) =>
        Pages.Where(page => wanted.Contains(page.Name)).Concat(
            wanted.Where(static page => page.Contains('/')).Select(static address => (ToFileName(address), address)));

    private static string ToFileName(string address) =>
        string.Join('-', address.Split(['/', '?', '&', '=', ':'], StringSplitOptions.RemoveEmptyEntries));

    private static void CompleteDiplomaChecklist(HeadlessHost host)
    {
        foreach (var ability in new[]
                 {
                     "tune my ukulele", "play C and Am", "change chords on the beat", "play a whole song",
                 })
        {
            host.Click("I can " + ability);
        }

        host.Step(5);
        host.Click("Continue");
        host.Step(5);
    }

    private static void CompleteFirstModules()
    {
        CoreModelLocator.CoreModel.CursorTirrookeData().Swap(static data => data with { TutorialShown = true });
        var path = ActivityDataManager.Instance!;
        var modules = path.GetModulesForUnit(1, "standard");
        CoreModelLocator.CoreModel.ContentVisitDataCursor().Swap(visits => modules.Aggregate(visits, (all, module) =>
            Enumerable.Range(1, path.GetCollectionLength(module))
                .Aggregate(all, (earlier, lesson) => earlier.WithCollectionLessonCompleted(module, lesson))
                .WithCollectionCompleted(module)).WithCollectionAnimated(false));
    }

    /// <summary>Saves the page in all sizes. The last one is the first size again, in which the next page is
    /// opened.</summary>
    private static void Save(HeadlessHost host, string file, (int Width, int Height)[] sizes)
    {
        foreach (var (width, height) in sizes)
        {
            host.Stage.ResizeSurface(width, height, 1);
            host.Step(60);
            File.WriteAllBytes($"{file}.{width}x{height}.png", host.ToPng());
        }

        host.Stage.ResizeSurface(sizes[0].Width, sizes[0].Height, 1);
        host.Step(5);
    }
}
