using Tirro.Model;

namespace Playing.Tests;

/// <summary>Checks the recorded analytics events. Each is recorded once, in the right order.</summary>
public abstract class ReportTest : ApplicationTest
{
    /// <summary>Events of pages, services and workflows, which have their own tests. The tasks of the daily challenge
    /// are random.</summary>
    private static readonly string[] IgnoredPrefixes =
    [
        "workflow_progress", "service_", "performance", "app_", "view", "connectivity", "error", "unhandled_exception",
        "daily_challenge_",
    ];

    /// <summary>Performs an action, and compares the recorded events. Each is given by its name and the required
    /// parameters.</summary>
    protected void AssertReported(string page, Action action, params string[] reports)
    {
        Begin();
        var before = Records().Count;
        RouterSingleton.PushUrl(page);
        Host.Step(60);
        action();
        var records = Records().Skip(before).Where(static record => record.Parameters["activity_type"].AsText != "page"
            && !Array.Exists(IgnoredPrefixes, record.Name.StartsWith)).ToList();
        Assert.Equal(reports, records.Select((record, i) => Format(record, reports.ElementAtOrDefault(i) ?? "")));
    }

    protected void Begin()
    {
        global::Cairnel.SampleInput.IsSynchronous = true;
        Host.Stage.MicrophoneConsent.IsGiven = true;
        Open();
        CoreModelLocator.CoreModel.Swap(static model => model with
        {
            TirrookeData = model.TirrookeData with
            {
                TutorialShown = true,
                TuneTutorialShown = true,
                ChordPracticeTutorialShown = true,
                StrummingTutorialShown = true,
            },
        });
        Host.Step(30);
    }

    protected IReadOnlyList<Backend.EventRecord> Records()
    {
        Wait(Cloud.SettleAsync());
        return [.. Wait(Cloud.Recorder.ReadAsync(1000)).Reverse()];
    }

    /// <summary>Returns a record with only those parameters that the expected text names.</summary>
    private static string Format(Backend.EventRecord record, string expected) => string.Join(' ', expected.Split(' ').Skip(1)
        .Select(static part => part.Split('=')[0])
        .Select(name => $"{name}={record.Parameters[name].AsText.Replace(' ', '_')}")
        .Prepend(record.Name));
}
