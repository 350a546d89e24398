/*
 * Checks what ResetData.ResetUserData deletes from the device and the cloud, and what it must
 * leave. The reset shows a dialog and ends only after a click, so each test keeps its task, waits
 * for the dialog, clicks and steps the host until the task completes. Play records an activity and
 * Stored reads back what is on the disk, which shows whether an activity survived. The connection
 * is cut and restored in between to create data that hasn't reached the cloud.
 */
using Backend;
using Modules.Init;
using Tirro.Accounts;
using Tirro.Model;
using Tirro.Settings;
using Tirro.Shell;

namespace Pages.Tests;

public sealed class ResetDataTests : ApplicationTest
{
    [Theory]
    [InlineData("Secondary", true)]
    [InlineData("Secondary", true, true)]
    [InlineData("Main", false)]
    [InlineData(null, false)]
    public void DeletesTheLocalDataOnlyAfterAConfirmation(string? clicked, bool isDeleted, bool isOffline = false)
    {
        Open();
        Cloud.SimulatesOffline = isOffline;
        Host.StepUntil(() => Cloud.IsConnected != isOffline);
        Host.Stage.Preferences.Set("something", 7);
        var copy = Path.Combine(Host.Folders.Cache, "of a song");
        File.WriteAllText(copy, "");
        // The id is taken now because there is no current user left after the deletion.
        Dictionary<string, object?> account = new() { ["uid"] = Cloud.Accounts.CurrentUser!.Uid };
        var reset = ResetData.ResetUserData();
        Host.WaitFor("Frame");
        Host.Step(40);
        // Secondary is the button that deletes. Main and a click at a point of the window, used
        // for null, both end the dialog without deleting.
        if (clicked is not null)
            Host.Click(clicked);
        else
            Host.Click(new Vector2(206, 880));
        Host.StepUntil(() => reset.IsCompleted);
        // The task is already complete here, and waiting for it makes an error in it fail the
        // test.
        Wait(reset);
        Host.Step();
        // A deletion made offline can reach the cloud only after the connection is back, so the
        // cloud is asked about the account once everything has settled.
        Cloud.SimulatesOffline = false;
        Wait(Cloud.SettleAsync());
        if (isDeleted)
        {
            Assert.Contains("deleted", Assert.Throws<CloudException>(
                () => Wait(Cloud.Functions.CallAsync("authentication_getToken", account))).Message);
        }

        Assert.Equal(
            (isDeleted, isDeleted, isDeleted, isDeleted, isDeleted),
            (Cloud.Accounts.CurrentUser is null, !Host.Stage.Preferences.Has("something"), !File.Exists(copy),
            ServiceManager.Get<AuthenticatedDevice>().Value.StoredIdentity is null, Host.Stage.HasQuit));
    }

    [Fact]
    public void NothingStaysOfWhatSomebodyDidWithoutAnAccount()
    {
        Open();
        Cloud.SimulatesOffline = true;
        Host.StepUntil(() => !Cloud.IsConnected);
        AuthenticationController.Instance.LogOut();
        // Offline, the log out leaves no user at all, so the song belongs to no account.
        Host.StepUntil(() => Cloud.Accounts.CurrentUser is null);
        Host.Step(60);
        Play("a guest's song");
        Assert.Contains("a guest's song", Stored());
        var reset = ResetData.ResetUserData();
        Host.WaitFor("Frame");
        Host.Step(40);
        Host.Click("Secondary");
        Host.StepUntil(() => reset.IsCompleted);
        Wait(reset);
        // Whatever still changes as the program ends.
        Play("the end");
        Cloud.SimulatesOffline = false;
        Host.Stage.Dispose();
        Assert.DoesNotContain("a guest's song", Stored());

    }

    [Fact]
    public void WhatHasNotReachedTheAccountOfAnotherLearnerStays()
    {
        Open();
        Cloud.SimulatesOffline = true;
        Host.StepUntil(() => !Cloud.IsConnected);
        AuthenticationController.Instance.LogOut();
        Host.StepUntil(() => Cloud.Accounts.CurrentUser is null);
        Host.Step(60);
        Play("Ida's song");
        TaskCompletionSource answers = new();
        // Holds back calls whose names start with "read" until Ida has signed up and logged out
        // again, so her song is still waiting for her account when the next learner resets.
        Cloud.Interceptor = call => call.StartsWith("read", StringComparison.Ordinal) ? answers.Task : null;
        Cloud.SimulatesOffline = false;
        Host.StepUntil(() => Cloud.Accounts.CurrentUser is not null);
        AuthenticationController.Instance.SignUp("ida@example.org", "four strings");
        Host.StepUntil(() => Cloud.Accounts.CurrentUser is { HasPassword: true });
        AuthenticationController.Instance.LogOut();
        Host.StepUntil(() => Cloud.Accounts.CurrentUser is { HasPassword: false });
        answers.SetResult();
        Host.StepUntil(static () => CoreModelLocator.CoreModel.Value.ProfileLoaded);
        Host.Step(60);
        var reset = ResetData.ResetUserData();
        Host.WaitFor("Frame");
        Host.Step(40);
        Host.Click("Secondary");
        Host.StepUntil(() => reset.IsCompleted);
        Wait(reset);
        // The reset belongs to the learner who came after Ida, so her waiting song must still be
        // on the disk.
        Assert.Contains("Ida's song", Stored());
    }

    private void Play(string activity)
    {
        Progression.Progress(new() { id = activity, Timestamp = Host.Stage.Clock.UtcNow.UtcDateTime });
        Host.Step(30);
    }

    /// <summary>
    /// Flushes the preferences first, as their latest values may only be in memory. Files with
    /// cloud.db in their path are left out, so a match there doesn't count.
    /// </summary>
    private string Stored()
    {
        Host.Stage.Preferences.Flush();
        return string.Concat(Directory.GetFiles(Host.Folders.Data, "*", SearchOption.AllDirectories)
            .Where(static file => !file.Contains("cloud.db")).Select(File.ReadAllText));
    }
}
