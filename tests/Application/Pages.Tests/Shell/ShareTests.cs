/*
 * Opens the share sheet for a playlist, picks a way to share and checks the result, the link and
 * the usage report. OpenSheet returns the sharing task while the sheet is open, Choose clicks an
 * option and waits for the animation, and Report reads what was recorded. A test must choose or
 * close before it waits for the task.
 */
using Backend;
using Tirro.Shell;

namespace Pages.Tests;

public sealed class ShareTests : ApplicationTest
{
    /// <summary>
    /// FormatWithParameters fills {0}, so "Porch evenings" gives the subject "Porch evenings for
    /// you".
    /// </summary>
    private static readonly Share.Metadata Playlist = new(
        "7", ShareType.Playlist, "Share {0}", subject: "{0} for you", text: "Play \"{0}\" with me!");

    private Task<string> OpenSheet()
    {
        Open();
        var sharing = Share.Deeplink("play/playlist?id=7", Playlist.FormatWithParameters("Porch evenings"));
        Host.WaitFor("Ways");
        Host.Step(40);
        return sharing;
    }

    private string Report()
    {
        JsonNode[] reports = [];
        // Records arrive with a delay, so they are read until a "share" record appears. More than
        // one fails the test. A cancelled share has an empty target and gives "playlist 7 ".
        Host.WaitUntil(() =>
        {
            var records = Wait(Cloud.Recorder.ReadAsync(20));
            reports = [.. from record in records where record.Name == "share" select record.Parameters];
            return reports.Length > 0;
        });
        var report = Assert.Single(reports);
        return $"{report["type"].AsText} {report["share_id"].AsText} {report["share_target"].AsText}";
    }

    private void Choose(string option)
    {
        Host.Click(option);
        Host.Step(60);
    }

    [Fact]
    public void CopiesTheLinkToTheClipboard()
    {
        var sharing = OpenSheet();
        Choose("Copy the link");
        Assert.Equal("clipboard", Wait(sharing));
        Assert.Equal("tirro://to/play%2Fplaylist%3Fid%3D7", Host.Clipboard);
        Assert.Equal("playlist 7 clipboard", Report());
    }

    [Fact]
    public void OpensAMailWithTheTextAndTheLink()
    {
        var sharing = OpenSheet();
        Choose("Send it by mail");
        Choose("Open my mail program");
        Wait(sharing);
        // The link is escaped once as a link and again as part of the mail, so "/" becomes "%2F"
        // and then "%252F".
        Assert.Equal(
            "mailto:?subject=Porch%20evenings%20for%20you&body=Play%20%22Porch%20evenings%22%20with%20me%21%0A" +
            "tirro%3A%2F%2Fto%2Fplay%252Fplaylist%253Fid%253D7",
            Assert.Single(Host.OpenedUrls));
    }

    [Fact]
    public void ClosingTheSheetCancelsSharing()
    {
        var sharing = OpenSheet();
        Host.Click(new Vector2(206, 800));
        Host.Step(60);
        // Only completion is awaited, since waiting for the result of a cancelled task would
        // throw.
        Host.WaitUntil(() => sharing.IsCompleted);
        Assert.True(sharing.IsCanceled);
        Assert.Equal("playlist 7 ", Report());
    }

    [Fact]
    public void ADoubleTapOpensOneSheet()
    {
        Open();
        for (var tap = 0; tap < 2; tap++)
            Share.ShowSheet("play/playlist?id=7", Playlist).LogErrors();
        Host.WaitFor("Ways");
        Host.Step(40);
        Choose("Copy the link");
        // One choice must leave no sheet behind. A second sheet would still be found here.
        Assert.Null(Host.Stage.Scenes.Find("Ways"));
    }

    [Fact]
    public void ReportsAFailureToCreateTheLink()
    {
        Open();
        Cloud.Interceptor = static _ => Task.FromException(new CloudException(CloudError.Network, "Broken."));
        var sharing = Share.ShowSheet("play/playlist?id=7", Playlist);
        Host.StepUntil(() =>
            Host.Stage.Scenes.FindAll<TextLabel>().Any(static l => l.Text.Contains("can't be shared")));
        // The user sees the failure as a message, so the task itself ends without an error.
        Assert.True(sharing.IsCompletedSuccessfully);
    }
}
