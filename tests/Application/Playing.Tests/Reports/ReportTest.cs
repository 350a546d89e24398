using Tirro.Model;

namespace Playing.Tests;

/// <summary>What is recorded of what learners do: each thing once, and in its order.</summary>
public abstract class ReportTest : ApplicationTest
{
    /// <summary>Those that tell of pages, services and workflows have tests of their own. What the day's challenge asks
    /// for is left to chance.</summary>
    private static readonly string[] Others =
    [
        "workflow_progress", "service_", "performance", "app_", "view", "connectivity", "error", "unhandled_exception",
        "daily_challenge_",
    ];

    /// <summary>Each report is told by the event's name, and what it must say.</summary>
    protected void AssertReported(string page, Action does, params string[] reports)
    {
        Begin();
        var before = Records().Count;
        RouterSingleton.PushUrl(page);
        Host.Step(60);
        does();
        var told = Records().Skip(before).Where(static record => record.Parameters["activity_type"].AsText != "page"
            && !Array.Exists(Others, record.Name.StartsWith)).ToList();
        Assert.Equal(reports, told.Select((record, i) => Tell(record, reports.ElementAtOrDefault(i) ?? "")));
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

    protected IReadOnlyList<Backend.Record> Records()
    {
        Wait(Cloud.SettleAsync());
        return [.. Wait(Cloud.Records.ReadAsync(1000)).Reverse()];
    }

    /// <summary>As much of it as is expected of it.</summary>
    private static string Tell(Backend.Record record, string expected) => string.Join(' ', expected.Split(' ').Skip(1)
        .Select(static part => part.Split('=')[0])
        .Select(name => $"{name}={record.Parameters[name].AsText.Replace(' ', '_')}")
        .Prepend(record.Name));
}
