/*
 * Drives the whole application with random input and checks that it can still be used afterwards.
 * The test starts the program, lets Act choose one input at a time, and runs a random number of
 * frames after each. Then it closes the popups, goes home, and expects one live page and no
 * exceptions.
 */
using Backend;
using Orvo.UI;
using Tirro.Shell;

namespace Tirro.Tests.Start;

/// Somebody who clicks, types, turns and follows links without any plan.
public sealed class RandomUseTests : CloudTest
{
    private const int Minutes = 4;

    private static readonly Key[] Keys = [Key.Escape, Key.Tab, Key.Enter, Key.Space, Key.Up, Key.Down, Key.Left, Key.Right];

    private static readonly string[] Links =
    [
        "home/", "tune/", "settings/", "tune/?hide_navigation=True", "nowhere/", "popup/all?template=popup.xml&frame=Default&Title=Hi",
        "popup/all?template=../secret", "//?&&=", "file:///etc/passwd", "?instrument=ukulele&type=LowG", "home/?onboarding=x",
    ];

    [Fact]
    public void NothingBreaksAndTheApplicationStaysUsable()
    {
        // The fixed seed repeats the same choices in each run, so a failure can be reproduced.
        Dice dice = new(12);
        Startup.Begin(Host.Stage, Cloud);
        // A start may end at a popup instead of the ready application, and input can begin in
        // either state.
        Host.StepUntil(() => TirroLogic.Instance is { AppReady: true } || PopupManager.Instance is { IsPopupOpen: true });
        for (var second = 0; second < Minutes * 60; second++)
        {
            for (var i = 0; i < 4; i++)
            {
                Act(dice);
                Host.Step(dice.Next(30));
            }

            Thread.Sleep(1);
        }

        CloseEverything();
        RouterSingleton.PushUrl("home/");
        Host.Step(60);
        var live = Host.Stage.Scenes.FindAll<PageView>().Where(static view => view is { Visible: true, Interactive: true });
        // Single fails when no page is live, and also when an old page has stayed interactive
        // beneath the new one.
        Assert.Equal("home", Assert.Single(live).Entry.Route);
        Assert.Empty(TakeExceptions());
    }

    private sealed class Dice(int seed) : Random(seed);

    private void Act(Dice dice)
    {
        var size = Host.Stage.Surface.Size;
        Vector2 place = new(dice.NextSingle() * size.X, dice.NextSingle() * size.Y);
        // Of 20 equally likely numbers, 11 click, 3 drag, 3 press a key, and one each opens a
        // link, resizes or pauses.
        switch (dice.Next(20))
        {
            case < 11:
                Host.Click(place);
                break;
            case < 14:
                Host.Drag(place, new(dice.NextSingle() * size.X, dice.NextSingle() * size.Y), dice.Next(1, 12));
                break;
            case < 17:
                Host.Key(Keys[dice.Next(Keys.Length)]);
                break;
            case 17:
                Host.OpenLink(CloudLinks.Scheme + Links[dice.Next(Links.Length)]);
                break;
            case 18:
                Host.Resize(dice.Next(250, 1300), dice.Next(250, 1300));
                break;
            default:
                Host.Pause();
                Host.Step(dice.Next(5));
                Host.Resume();
                break;
        }
    }

    /// Whoever is lost presses Escape.
    private void CloseEverything()
    {
        // The limit lets a popup that ignores Escape fail the check below instead of hanging the
        // test.
        for (var i = 0; i < 50 && PopupManager.Instance is { IsPopupOpen: true }; i++)
        {
            Host.Key(Key.Escape);
            Host.Step(60);
        }

        // A missing manager gives null, which fails here just as an open popup does.
        Assert.False(PopupManager.Instance?.IsPopupOpen);
    }
}
