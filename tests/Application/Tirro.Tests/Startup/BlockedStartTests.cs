/*
 * Runs starts that are held up, either because the learner's progress can't be read or because the
 * running version is on the kill-switch list. Interceptors and preferences are set before
 * Startup.Begin, because the start depends on them. The tests then step until the retry button,
 * the download button or the opened program appears. Where a failure has to end halfway, the
 * interceptor reads a local flag at every call, so changing the flag is enough.
 */
using Backend;
using Tirro.Model;

namespace Tirro.Tests;

public sealed class BlockedStartTests : ApplicationTest
{
    /// <summary>
    /// Holds the version that was last found to be blocked, or an empty text.
    /// </summary>
    private const string BlockedVersionKey = "StrindelKillSwitch";
    private const string Download = "Get the new version";
    private const string Retry = "Try again";

    private bool IsShown(string name) => Host.Stage.Scenes.Find(name) is not null;

    /// <summary>
    /// The second row never presses the button, so the program has to try again by itself.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void WaitsForProgressThatCannotBeRead(bool pressesRetry)
    {
        var isBroken = true;
        Cloud.Interceptor = call => isBroken && call.StartsWith("read v1/users") && call.Contains("apps/tirro")
            ? Task.FromException(new CloudException(CloudError.Network, "Broken."))
            : null;
        Startup.Begin(Host.Stage, Cloud);
        Host.StepUntil(() => IsShown(Retry));
        Host.Step(60);
        // While the read fails, the splash stays and the profile doesn't count as loaded, so
        // nobody goes on with empty progress.
        Assert.Equal((true, false), (IsLoaded("Splash"), CoreModelLocator.CoreModel.Value.ProfileLoaded));
        isBroken = false;
        if (pressesRetry)
            Host.Click(Retry);
        Host.StepUntil(() => IsOpen);
        Host.Step(60);
        Assert.True(CoreModelLocator.CoreModel.Value.ProfileLoaded);
        Assert.False(PopupManager.Instance!.IsPopupOpen);
    }

    /// <summary>
    /// An entry counts only if program, platform and version all match. The second list names 1.0.0
    /// for another platform and 1.0.1 for this one, so it blocks nothing. In the third, a line of
    /// four words spoils the whole list, although the next line names the running version.
    /// </summary>
    [Theory]
    [InlineData("example.headless ios 1.0.0\nexample.headless desktop 1.0.0\n", "", true)]
    [InlineData("example.headless ios 1.0.0\nexample.headless desktop 1.0.1\n", "0.9.0", false)]
    [InlineData("one two three four\nexample.headless desktop 1.0.0", "", false)]
    [InlineData("example.headless desktop 0.9.0", "1.0.0", false)]
    public void ADisabledVersionOnlyOffersTheDownload(string list, string killed, bool isBlocked)
    {
        Host.Stage.Preferences.Set(BlockedVersionKey, killed);
        Cloud.Web.Interceptor = request => Task.FromResult(request.RequestUri?.AbsolutePath == "/kill-switch.txt"
            ? new HttpResponseMessage { Content = new StringContent(list) }
            : null);
        Startup.Begin(Host.Stage, Cloud);
        Host.StepUntil(() => isBlocked ? IsShown(Download) : IsOpen);
        Host.Step(60);
        Assert.Equal(isBlocked, IsShown(Download));
        // A blocked start stores its version. If the stored version is the running one and no
        // longer listed, it is cleared; another version, such as 0.9.0, stays as it was.
        Assert.Equal(
            isBlocked ? "1.0.0" : killed == "1.0.0" ? "" : killed, Host.Stage.Preferences.GetText(BlockedVersionKey));
        if (!isBlocked)
            return;
        Host.Click(Download);
        Assert.Equal([Deployment.DownloadPage], Host.OpenedUrls);
    }

    /// <summary>Otherwise a version that was blocked by mistake could never be used again.</summary>
    [Fact]
    public void ABlockedVersionStartsOnceItIsNoLongerOnTheList()
    {
        var isReachable = false;
        Host.Stage.Preferences.Set(BlockedVersionKey, "1.0.0");
        // A failed request differs from an empty list: only a list that was read can lift the
        // block.
        Cloud.Web.Interceptor = request => request.RequestUri?.AbsolutePath != "/kill-switch.txt"
            ? Task.FromResult<HttpResponseMessage?>(null)
            : isReachable ? Task.FromResult<HttpResponseMessage?>(new() { Content = new StringContent("") })
            : Task.FromException<HttpResponseMessage?>(new HttpRequestException("No network."));
        Startup.Begin(Host.Stage, Cloud);
        Host.StepUntil(() => IsShown(Download));
        // Without a network the stored version alone keeps the program blocked, however long it
        // waits.
        Host.Step(600);
        Assert.Equal((true, false), (IsShown(Download), IsOpen));
        isReachable = true;
        Host.Pause();
        Host.Resume();
        Host.StepUntil(() => IsOpen);
        Assert.False(IsShown(Download));
    }
}
