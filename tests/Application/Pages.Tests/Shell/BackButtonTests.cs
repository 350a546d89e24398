/*
 * Checks how toasts get along with the pages below them. The first test opens many pages in one
 * run, shows a toast on each and clicks where the back button is: an unchanged address means that
 * the click didn't get through. The second test leaves a page while its toast is open and expects
 * the toast to go too.
 */
using Modules.CloudWorkflows;
using Tirro.Shell;

namespace Pages.Tests;

/// <summary>Toasts never cover the back button of a page.</summary>
public sealed class BackButtonTests : ApplicationTest
{
    private const string Message = "Slide the tempo to the left if you want to practise this one slowly.";

    [Fact]
    public void NoToastCoversTheBackButton()
    {
        Open("home/", static learner => learner with
        {
            TirrookeData = learner.TirrookeData with { TutorialShown = true },
        });
        Host.Stage.MicrophoneConsent.IsGiven = true;
        // Collects the pages instead of stopping at the first, so a failure names all that are
        // covered.
        List<string> covered = [];
        foreach (var page in new[]
                 {
                     "karaoke/101/player/", "learn/module_1_1.json", "profile/", "play/favorites", "practice/strum/8-1",
                     "practice/chord/m1?chords=C,Am,F", "video/lesson/module_1_1.json?p=1", "account/loginEmail",
                     "diploma/basics", "settings/",
                 })
        {
            RouterSingleton.PushUrl(page);
            Host.Step(60);
            // An explanation above the page could take the click itself, so it is stepped through
            // to its end first.
            while (Host.Stage.Scenes.Find<PopupTutorials>() is { IsRunning: true } explanation)
            {
                explanation.NextStep();
                Host.Step(60);
            }

            // Makes sure that a button can be hit at this point before the toast appears.
            // Otherwise an unchanged address would say nothing about the toast.
            Host.StepUntil(() => Host.Stage.Renderer.HitTest(FromTopLeft(30, 30))?.Object.GetAbove<Button>() is not null);
            ToastManager.Show(Message);
            Host.WaitFor("Toast");
            Host.Step(30);
            var opened = RouterSingleton.CurrentUrl;
            Host.Click(FromTopLeft(30, 30));
            Host.Step(30);
            if (RouterSingleton.CurrentUrl == opened)
                covered.Add(page);
        }

        Assert.Empty(covered);
    }

    [Fact]
    public void AToastAboutAPageClosesWithIt()
    {
        Open("home/");
        Host.HasSoundOutput = false;
        foreach (var show in new[] { () => new WorkflowEffectsDelegate(null!).ShowToast(Message), SoundProblem.Show })
        {
            RouterSingleton.PushUrl("settings/");
            Host.Step(60);
            show();
            Host.WaitFor("Toast");
            Host.Step(30);
            RouterSingleton.GoBack();
            Host.Step(30);
            Assert.Null(Host.Stage.Scenes.Find("Toast"));
        }
    }
}
