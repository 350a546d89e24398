/*
 * Checks the support mail, the licence list, the system and build descriptions, and the addresses
 * that a workflow may open. Tests with a user interface open the application and read
 * Host.OpenedUrls, where the host records what would have left it. The others compare returned
 * texts directly.
 */
using Modules.BuildAutomation;
using Modules.Init;
using Tirro.Shell;

namespace Pages.Tests;

public sealed class SupportTests : ApplicationTest
{
    [Fact]
    public void ASupportMailContainsTheVersionAndDevice()
    {
        Open();
        Feedback.ComposeFeedbackEmail(new SupportConfiguration("help@x.example"), "4711", "Tirro", "Linux");
        Host.Step(40);
        Host.Click("Open my mail program");
        var mail = Assert.Single(Host.OpenedUrls);
        Assert.StartsWith("mailto:help@x.example?subject=Tirro%20Linux%20Feedback&body=%0A%0A---", mail);
        // The body is percent-encoded and has to be decoded first. Decoding leaves "+" alone, so a
        // space written as "+" would reach the reader as a plus sign, which the next check rules
        // out.
        Assert.Contains("version: 1.0.0, OS: Test, device: Test, id: 4711\n", Uri.UnescapeDataString(mail));
        Assert.DoesNotContain("+", mail);
    }

    [Fact]
    public void ListsAllThirdPartyLicences()
    {
        Open();
        AboutPopup.Show();
        Host.Step(40);
        Host.Click("Licences");
        // The opened address is a path relative to the program's folder.
        var notices = File.ReadAllText(Path.Combine(AppContext.BaseDirectory, Assert.Single(Host.OpenedUrls)));
        Assert.All(
            ["Inter Project Authors", "Sam Lantinga", "SQLite", "HarfBuzz", "Skia", "NVorbis"],
            name => Assert.Contains(name, notices));
    }

    [Theory]
    [InlineData("Linux 6.1 (Debian) (x64)", "Linux 6.1 (Debian)")]
    [InlineData("(x64) ", "(x64)")]
    public void TheSystemNameOmitsTheArchitecture(string description, string name) =>
        Assert.Equal(name, Feedback.GetOS(description));

    [Fact]
    public void ReadsTheBuildInfo()
    {
        Assert.Matches(@"^\d+\.\d+\.\d+ \(\d+\) [0-9a-f]{6,7}$", BuildInfo.Load().FullInfo);
        Assert.Equal(("1.0 (1/1) 000000", "1.0-1-000000-1"), (new BuildInfo().FullInfo, new BuildInfo().BuildSuffix));
    }

    [Theory]
    [InlineData("tirro://settings/?push=true", "settings/?push=true&type=workflow", null)]
    [InlineData("settings/?push=True", "home/", null)]
    [InlineData("home/?push=true", "home/", null)]
    [InlineData("https://x.example/a", "home/", "https://x.example/a")]
    [InlineData("file:///bin/sh", "home/", null)]
    public void AWorkflowOpensPagesAndWebAddressesOnly(string url, string address, string? outside)
    {
        Open();
        // Only the application's own scheme opens a page, with "type=workflow" added to its query.
        // A web address goes to the browser and the page stays, while a bare path or a "file:"
        // address does nothing.
        TirroLogic.Instance!.WorkflowEffects!.Route(url);
        Host.Step(30);
        Assert.Equal(address, RouterSingleton.CurrentUrl);
        Assert.Equal(outside is null ? [] : [outside], Host.OpenedUrls);
    }
}
