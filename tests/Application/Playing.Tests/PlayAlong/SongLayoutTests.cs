/*
 * Opens song pages in the running application, resizes the window step by step and compares the
 * rectangles of named elements after each step. Both tests prepare the model and wait for their
 * page, then leave the measuring to AssertApart. The window keeps its state between sizes, so a
 * layout that goes wrong only after a certain change of size is found as well.
 */
using Tirro.Model;

namespace Playing.Tests;

/// <summary>No element on the page of a song covers another one, in any window.</summary>
public sealed class SongLayoutTests : SongPageTest
{
    private static readonly string[] Parts =
    [
        "Song title", "previous", "next", "Microphone", "Versions", "Song tabs", "Favourite", "Place of tuner",
        "Place of three-dots", "Completeness", "Next chord",
    ];

    [Fact]
    public void PartsNeverOverlapInAnyWindowSize()
    {
        Host.Stage.MicrophoneConsent.IsGiven = true;
        Open("karaoke/101/player/?index=0&mode=play_all&playlist=evening", static model => model with
        {
            TirrookeData = model.TirrookeData with { TutorialShown = true },
            MySongs = model.MySongs with
            {
                Playlists = new[] { "evening" }.ToTrie(
                    static id => id, static _ => new PlaylistData("Evening", PlaylistData.Now, null, ["101", "102"])),
            },
        });
        Host.StepUntil(() => HasSong);
        // Resizes in steps, as when a corner of the window is dragged.
        foreach (var (width, height) in new[]
                 {
                     (412, 892), (360, 640), (500, 650), (800, 600), (892, 412), (900, 600), (1024, 768), (1920, 1080),
                 })
        {
            AssertApart(width, height, Parts);
        }
    }

    /// <summary>Left-handed learners are told that the video shows the other hand.</summary>
    [Fact]
    public void TheNoteOfAChordVideoKeepsTheTabsFree()
    {
        Open("karaoke/101/chords/", static model => model with
        {
            ProfileData = model.ProfileData with { IsLeftHanded = true },
        });
        Host.WaitFor("Chord buttons");
        foreach (var (width, height) in new[] { (892, 412), (900, 600), (1920, 1080) })
            AssertApart(width, height, "Song tabs", "Note");
    }

    /// <summary>
    /// Steps ten times after resizing, so that the layout can settle before the corners are read.
    /// </summary>
    private void AssertApart(int width, int height, params string[] parts)
    {
        Host.Resize(width, height);
        Host.Step(10);
        var places = parts.Select(part => (part, Place: Host.Find(part).Rect.WorldCorners())).ToArray();
        foreach (var (name, place) in places)
        {
            // Compares a part with those listed before it, so each pair is checked once and no
            // part is compared with itself. This needs distinct names in the list.
            foreach (var (other, there) in places.TakeWhile(before => before.part != name))
            {
                // Corners 0 and 2 are opposite, the lower and the upper end on both axes. An
                // overlap counts if it exceeds 1 on both: 0 to 100 and 99.5 to 200 share 0.5,
                // which passes.
                Assert.False(
                    Math.Min(place[2].X, there[2].X) - Math.Max(place[0].X, there[0].X) > 1
                    && Math.Min(place[2].Y, there[2].Y) - Math.Max(place[0].Y, there[0].Y) > 1,
                    $"{name} covers {other} at {width} x {height}: {place[0]} to {place[2]}.");
            }
        }
    }
}
