/*
 * Drives an OnboardingWithPermissions pager on a bare stage, without the rest of the application.
 * ShowPager builds the pages and writes each callback of the pager to _events, so a test can
 * compare both what is visible and what was reported, in order. Page changes take frames: after
 * each call a test steps the host, and the number of frames decides whether it looks at a finished
 * or a running slide. The last test covers UIAlternatives, which shows objects by option, and uses
 * neither the pager nor _events.
 */
using Tirro.Onboarding;
using static Tirro.Onboarding.OnboardingPageStatus;

namespace Pages.Tests;

public sealed class OnboardingPagerTests : StageTest
{
    private readonly List<string> _events = [];

    /// <summary>Shows pages that are named by their index, each with its condition.</summary>
    private OnboardingWithPermissions ShowPager(params OnboardingPageStatus[] pages)
    {
        SceneObject onboarding = new("Onboarding");
        // The configurations are stored in an array because the page objects are made in the
        // query: running it twice would give the pager other objects than those added to the
        // scene.
        OnboardingPageConfig[] configs =
            [.. pages.Select((status, i) => new OnboardingPageConfig
            {
                ShowPageFor = status, PageRoot = new("P" + i),
            })];
        OnboardingWithPermissions pager = new()
        {
            Pages = configs, OnDismiss = { choice => _events.Add(choice) },
            OnOnboardingStep = { index => _events.Add($"at {index}") },
            OnOnboardingStepCompleted = { index => _events.Add($"left {index}") },
        };
        onboarding.Add(pager);
        foreach (var config in configs)
            onboarding.Add(config.PageRoot!);
        Show(onboarding);
        Host.Step(2);
        return pager;
    }

    private IEnumerable<SceneObject> ShownPages => Page.Children[0].Children.Where(static page => page.Active);

    /// <summary>
    /// Names come in the order of the children, not in that of the slide, so going from P2 back to
    /// P0 reads "P0 P2".
    /// </summary>
    private string ShownNames => string.Join(' ', ShownPages.Select(static page => page.Name));

    [Fact]
    public void SkipsPagesThatDoNotApply()
    {
        var pager = ShowPager(Disable, All, EmailCredentials, OncePerDevice);
        Assert.Equal("P1", ShownNames);
        pager.OnboardingCompleted("next");
        Host.Step(30);
        Assert.Equal(("P3", "P3", 0f), (ShownNames, pager.PageName, Page.Children[0].Children[3].Rect.Position.X));
        pager.OnboardingCompleted("done");
        // The number after "left" restarts at 0 with each move and rises by one per index
        // advanced, while "at" has the index reached. From 1 to 3 that gives left 0, left 1, at 3;
        // from 3 past the end it gives left 0, at 4 and then close.
        Assert.Equal(
            ["left 0", "left 1", "at 1", "left 0", "left 1", "at 3", "left 0", "at 4", "close"], _events);
        Page.Children[0].Destroy();
        // P3 was shown by the first pager and is now used up for this device, so going there
        // closes the onboarding.
        ShowPager(Disable, All, Disable, OncePerDevice).GoToPage("P3");
        Host.Step(30);
        Assert.Equal("close", _events[^1]);
    }

    [Fact]
    public void PagesCannotBeClickedWhileTheySlide()
    {
        var pager = ShowPager(All, All, All);
        pager.GoToPage(2);
        Host.Step(60);
        Assert.Equal("P2", ShownNames);
        pager.GoToPage("P0");
        Host.Step(3);
        Assert.Equal("P0 P2", ShownNames);
        Assert.DoesNotContain(ShownPages, Group.AllowsInteraction);
        Host.Step(30);
        Assert.Equal("P0", ShownNames);
        Assert.True(Group.AllowsInteraction(Page.Children[0].Children[0]));
        // The jump from 0 to 2 also reports page 1, and the way back to P0 reports nothing.
        Assert.Equal(["at 0", "at 1", "at 2"], _events.Where(static h => h.StartsWith("at")));
    }

    /// <summary>An answer goes to the next page after a moment, in which the learner may already go back.</summary>
    [Theory]
    [InlineData(2)]
    [InlineData(10)]
    public void QuickPageChangesEndOnOnePage(int frames)
    {
        var pager = ShowPager(All, All, All, All);
        pager.GoToPage(1);
        Host.Step(60);
        pager.NextPage();
        Host.Step(frames);
        pager.GoToPage(1);
        Host.Step(frames);
        pager.NextPage();
        Host.Step(60);
        var page = Assert.Single(ShownPages);
        Assert.Equal(
            (pager.PageName, Vector2.Zero, true), (page.Name, page.Rect.Position, Group.AllowsInteraction(page)));
        // Hidden pages are checked too, since an interrupted slide could leave one beside the
        // screen.
        Assert.All(Page.Children[0].Children, static other => Assert.Equal(0, other.Rect.Position.X));
    }

    [Fact]
    public void AnOnboardingWithoutPagesClosesAtOnce()
    {
        ShowPager();
        Assert.Equal(["left 0", "at 0", "close"], _events);
    }

    /// <summary>
    /// Y belongs to both A and B, so hiding the objects of the other option must not hide it. C
    /// matches no Id and hides all three.
    /// </summary>
    [Theory]
    [InlineData("A", "X Y")]
    [InlineData("B", "Y Z")]
    [InlineData("C", "")]
    public void ShowsTheObjectsOfTheSelectedOption(string option, string shown)
    {
        SceneObject[] parts = [new("X"), new("Y"), new("Z")];
        Show([.. parts, new("Choice")
        {
            new UIAlternatives
            {
                SelectedOption = option,
                ConditionallyVisible =
                [
                    new() { Id = "A", Visible = [parts[0], parts[1]] },
                    new() { Id = "B", Visible = [parts[1], parts[2]] },
                ],
            },
        }]);
        Assert.Equal(shown, string.Join(' ', parts.Where(static p => p.Active).Select(static p => p.Name)));
    }
}
