/*
 * Renders the application's pages through one headless host and writes one PNG per page and size.
 * Save first connects the host to a rehearsal cloud and changes the stored state, then handles the
 * pages one after the other: back to the first size, push the address, let frames pass, end a
 * running tutorial, take the pictures. The host and its model are shared by the whole run, so the
 * preparation has to come before the first page.
 */
using Backend;
using Tirro;
using Tirro.Learning;
using Tirro.Model;
using Tirro.Shell;

namespace Gallery;

/// <summary>Opens the application's pages without a window, and saves how they look in all sizes that it gets while they
/// are open.</summary>
internal static class PagePictures
{
    /// <summary>
    /// The names are what the wanted list is compared with, and they begin the file names. Two
    /// equal names would overwrite each other's pictures.
    /// </summary>
    private static readonly (string Name, string Address)[] Pages =
    [
        ("home", "home/"), ("path", "learn/"), ("module", "learn/module_1_1.json"),
        ("courses", "learn/courses.json"), ("songs", "play/"), ("songs-found", "play/?tag=singalong&m=minimized"),
        ("playlists", "play/playlists"), ("favourites", "play/favorites"), ("practice", "practicepage/"),
        ("song", "karaoke/101/player/"), ("results", "karaoke/102/results/"), ("song-strum", "karaoke/102/strum/"),
        ("tuner", "tune/"), ("tunings", "settings/tuning/"), ("library", "chordlibrary/"),
        ("chord", "practice/chord/m1?chords=C,Am,F"), ("minute", "practice/chordminute/?chords=C,G7"),
        ("quiz", "practice/chordquiz/m1?chords=C,Am,F&randomized_quiz=true"), ("strum", "practice/strum/8-1?bpm=60"),
        ("tempo", "practice/tempotrainer/8-1?bpm=60"), ("jam", "practice/jam/"), ("video", "video/lesson/module_1_1.json?p=1"),
        ("chord-video", "video/?id=101"), ("ear", "eartraining/"), ("echo", "eartraining/echo/"),
        ("profile", "profile/"), ("diploma", "diploma/basics"), ("streak", "streak/"), ("goal", "streak/goal/"),
        ("reminders", "streak/reminders/"), ("challenge", "challenge/"), ("settings", "settings/"),
        ("account", "account/"), ("login", "account/loginEmail"), ("shop", "shop/"), ("menu", "menu/"),
    ];

    private static void EndExplanation(HeadlessHost host)
    {
        // The popup is looked up again after each step, so one with several steps is walked to its
        // end. None found, or one not running, ends the loop.
        while (host.Stage.Scenes.Find<PopupTutorials>() is { IsRunning: true } explanation)
        {
            explanation.NextStep();
            host.Step(60);
        }
    }

    public static void Save(string folder, (int Width, int Height)[] sizes, string[] wanted)
    {
        Directory.CreateDirectory(folder);
        // At least one size is needed, because the first one also sets how large the host opens.
        var first = sizes[0];
        using HeadlessHost host = new(first.Width, first.Height) { IsAwaited = static () => true };
        using var cloud = Rehearsal.NewCloud(host);
        Rehearsal.Begin(host, cloud);
        CoreModelLocator.CoreModel.CursorTirrookeData().Swap(static data => data with { TutorialShown = true });
        // The next change reads its modules from this manager. Without the wait it could find no
        // instance, fall back to an empty list and complete nothing.
        host.StepUntil(static () => ActivityDataManager.Instance?.ActivityNodes is not null);
        // Folds over the modules of unit 1, each round handing on a record with one more module
        // completed.
        CoreModelLocator.CoreModel.ContentVisitDataCursor().Swap(static visits =>
            (ActivityDataManager.Instance?.GetModulesForUnit(1, "standard") ?? [])
                .Aggregate(visits, static (all, module) =>
                    all with { CollectionsCompleted = all.CollectionsCompleted.Assoc(module, CompletionState.Completed) }));
        foreach (var (name, address) in Pages)
        {
            // An empty list selects all pages. Otherwise the whole name must match.
            if (wanted.Length > 0 && !wanted.Contains(name))
                continue;
            // The page before ended at the last size, so the surface goes back before the new
            // address is pushed. Otherwise the "from" part of the file name would be untrue.
            host.Stage.ResizeSurface(first.Width, first.Height, 1);
            host.Step(5);
            RouterSingleton.PushUrl(address);
            host.Step(150);
            EndExplanation(host);
            foreach (var (width, height) in sizes)
            {
                host.Stage.ResizeSurface(width, height, 1);
                host.Step(60);
                // For example, "home.1366x768.from412x892.png" was opened at 412x892 and then
                // resized.
                var file = Path.Combine(folder, $"{name}.{width}x{height}.from{first.Width}x{first.Height}.png");
                File.WriteAllBytes(file, host.Png());
            }
        }
    }
}
