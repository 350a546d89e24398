/*
 * Checks services that a host offers to pages: the shape and orientation of the surface, opening
 * addresses, scheduling jobs by system commands, microphone consent and saved pictures. Most tests
 * call the test host directly and compare what it returns or has recorded.
 */
namespace Engine.Tests;

public sealed class HostTests : StageTest
{
    /// <summary>
    /// The largest surface with the proportions of 412 x 892 is used. A height of 412 gives a width
    /// of 412 * 412 / 892 = 190. A square window gets a surface one pixel higher than wide.
    /// </summary>
    [Theory]
    [InlineData(412, 892, SurfaceOrientation.Portrait, 412, 892)]
    [InlineData(892, 412, SurfaceOrientation.Portrait, 190, 412)]
    [InlineData(412, 892, SurfaceOrientation.Landscape, 412, 190)]
    [InlineData(500, 500, SurfaceOrientation.Any, 500, 501)]
    public void FitsASurfaceOfTheRequestedShapeIntoAWindow(int width, int height, SurfaceOrientation shape, int w, int h) =>
        Assert.Equal((w, h), shape.FitInto(width, height));

    [Fact]
    public void AnOrientationRequestTurnsTheSurface()
    {
        Show();
        Host.RequestOrientation(SurfaceOrientation.Landscape);
        Host.Step();
        // The page has to follow the surface, and a wide surface alone does not make the device a
        // tablet.
        Assert.Equal((new Vector2(892, 412), new Vector2(892, 412)), (Host.Stage.Surface.Size, Page.Rect.Size));
        Assert.False(Host.Device.IsTablet);
        Host.RequestOrientation(SurfaceOrientation.Any);
        Host.Step();
        Assert.Equal(new Vector2(412, 892), Host.Stage.Surface.Size);
    }

    [Theory]
    [InlineData("https://example.org/a?b=c", true)]
    [InlineData("mailto:someone@example.org", true)]
    [InlineData("file:///etc/passwd", false)]
    [InlineData("javascript:alert(1)", false)]
    [InlineData("/bin/sh", false)]
    [InlineData("", false)]
    public void OpensOnlyWebAndMailAddresses(string address, bool leaves)
    {
        Assert.Equal(leaves, Host.OpenUrl(address));
        // A refused address must not be recorded as opened either.
        Assert.Equal(leaves ? [address] : [], Host.OpenedUrls);
    }

    /// <summary>
    /// The ending counts in the host name of a web address, but not in its path or in a mail
    /// address.
    /// </summary>
    [Theory]
    [InlineData("https://tirro.example/download", true)]
    [InlineData("https://example.org/shop.example", false)]
    [InlineData("mailto:help@tirro.example", false)]
    public void RecognisesPlaceholderAddresses(string address, bool isPlaceholder) =>
        Assert.Equal(isPlaceholder, ExternalUrl.IsPlaceholder(address));

    /// <summary>A command waits while nobody reads what it writes, once that is more than a pipe holds.</summary>
    [Theory]
    [InlineData("yes | head -c 200000", true)]
    [InlineData("yes | head -c 200000 >&2", true)]
    [InlineData("exit 1", false)]
    public void SchedulesAJobByCommands(string command, bool succeeds)
    {
        Assert.SkipWhen(OperatingSystem.IsWindows(), "There is no sh there.");
        var file = Path.Combine(Host.Folders.Data, "job");
        SystemJob job = new([(file, "Description")], [["sh", "-c", command]], []);
        // The file must not remain when a command fails, so its existence matches the result.
        Assert.Equal((succeeds, succeeds), (job.Install(), File.Exists(file)));
    }

    [Fact]
    public void RemembersMicrophoneConsent()
    {
        var consent = Host.Stage.MicrophoneConsent;
        List<bool> changes = [];
        consent.Changed += changes.Add;
        Assert.False(consent.IsGiven);
        consent.IsGiven = true;
        // A second instance on the same preferences finds the consent, so it was stored and not
        // just kept in memory.
        Assert.True(new MicrophoneConsent(Host.Stage.Preferences).IsGiven);
        consent.IsGiven = false;
        Assert.Equal([true, false], changes);
    }

    [Fact]
    public void SavesPicturesOnlyInTheirAlbum()
    {
        Assert.Equal([1, 2], File.ReadAllBytes(Host.SavePicture("Diplomas", "one.png", [1, 2])!));
        // A name that leads out of the album is refused with null instead of a path.
        Assert.Null(Host.SavePicture("Diplomas", "../../one.png", [1]));
    }
}
