using System.Runtime.CompilerServices;

namespace Practice.Tests;

/// <summary>The content of a page is created each time, and can have sounds of many megabytes. It has to be released
/// when the page is left.</summary>
public sealed class PageMemoryTests : ApplicationTest
{
    [Theory]
    [InlineData("practice/strum/8-1?bpm=60&chords=C")]
    [InlineData("practice/tempotrainer/8-1?bpm=60&chords=C")]
    [InlineData("practice/chord/1-5?chords=C,Am")]
    [InlineData("karaoke/101/player/")]
    [InlineData("account/signupEmail")]
    public void AClosedPageIsReleased(string address)
    {
        // Microphone access is granted, so that no question is asked.
        Host.Stage.MicrophoneConsent.IsGiven = true;
        Open("home/");
        List<WeakReference> shown = [];
        for (var i = 0; i < 3; i++)
        {
            RouterSingleton.PushUrl(address);
            Host.StepUntil(() => AddContent(shown));
            Host.Step(60);
            RouterSingleton.GoBack();
            Host.StepUntil(static () => RouterSingleton.CurrentUrl == "home/");
            Host.Step(60);
        }

        // The last popup may still be closing.
        Host.StepUntil(() =>
        {
            GC.Collect();
            return shown.Count(static content => content.IsAlive) <= 1;
        }, 600);
    }

    /// <summary>Stores weak references in a method of its own, since local variables of the test would keep the objects
    /// alive.</summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    private bool AddContent(List<WeakReference> shown)
    {
        if (Host.Stage.Scenes.FindAll<Component>().Find(
            static part => part.GetType().Name.EndsWith("ViewContent", StringComparison.Ordinal)) is not { } content)
        {
            return false;
        }

        shown.Add(new(content));
        return true;
    }
}
