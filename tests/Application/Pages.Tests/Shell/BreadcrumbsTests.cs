/*
 * Checks how Breadcrumbs derives a label, a parent link and the button to show from an address
 * alone.
 */
using Tirro.Shell;
using Tirro.UI;

namespace Pages.Tests;

public sealed class BreadcrumbsTests : StageTest
{
    private readonly Breadcrumbs _crumbs =
        new() { UpButton = new("Up"), TopButton = new("Top"), ShowHomeLinkForUrlRegex = "^songs" };

    /// <summary>
    /// A heading parameter replaces the label taken from the path, and a breadcrumbs parameter
    /// replaces the path: "profile/chords" gives Chords below profile. Only songs/ matches the
    /// expression for the home link, so profile/ has no parent and shows Top.
    /// </summary>
    [Theory]
    [InlineData("learn/module_1_2.json?day=2", "Module 1 2", "learn", "Up")]
    [InlineData("play/playlist?heading=My%20Songs", "My Songs", "play", "Up")]
    [InlineData("learn/chords.json?breadcrumbs=profile/chords", "Chords", "profile", "Up")]
    [InlineData("songs/", "Songs", "home/", "Up")]
    [InlineData("profile/", "Profile", null, "Top")]
    [InlineData("karaoke/101/player/", "Player", null, "Top")]
    public void DerivesTheParentPageFromTheAddress(string address, string label, string? link, string button)
    {
        Show(new SceneObject("Header") { _crumbs }.With(_crumbs.UpButton!, _crumbs.TopButton!));
        _crumbs.SetFromUrl(address);
        Host.Step();
        Assert.Equal((label, link), (_crumbs.Value.Crumbs[^1].SegmentLabel, _crumbs.LevelDownLink));
        Assert.True(Host.Find(button).Active);
    }
}
