/*
 * Plays workflows in the running application, from a tracked event to the popup and on to the text
 * that follows the answer. Most tests publish a graph through Publish, track its trigger and then
 * step the host until a label with the expected text exists. One test relies on the server's own
 * workflow instead, and another calls the default delegate directly. Labels are compared by their
 * whole text, so a changed message has to be changed here as well.
 */
using Modules.Init;
using Orvo.Remoting.Analytics;
using Orvo.Workflow;

namespace Tirro.Tests;

public sealed class WorkflowTests : ApplicationTest
{
    /// <summary>
    /// The event's "song" property fills ${%song}, and OnButton leads from the label of the pressed
    /// button to the next toast.
    /// </summary>
    private const string Question = """
        {
          "deploy": { "public": true }, "namespace": "Orvo.Workflow.V1",
          "workflow": {
            "ask": {
              "type": "Popup", "trigger": "song_heard",
              "parameters": {
                "Title": "Hello", "Body": "Did you like ${%song}?", "Button": "Yes",
                "SecondaryButton": "No", "SecondaryButtonActive": "True"
              },
              "OnButton": { "Yes": "glad", "No": "sorry" }
            },
            "glad": { "type": "Toast", "message": "We are glad." },
            "sorry": { "type": "Toast", "message": "We are sorry." }
          }
        }
        """;

    [Theory]
    [InlineData("Yes", "We are glad.")]
    [InlineData("No", "We are sorry.")]
    public void RunsAGraphPublishedWhileTheApplicationRuns(string button, string answer)
    {
        Open();
        Publish("question", Question);
        Analytics.Track("song_heard", "song", "Row the boat");
        Host.StepUntil(() => IsShown("Did you like Row the boat?"));
        Host.Step(40);
        // The buttons are looked up as Main and Secondary, while the graph knows them by their
        // labels Yes and No.
        Host.Click(Host.FindMiddle(button == "Yes" ? "Main" : "Secondary"));
        Host.StepUntil(() => IsShown(answer));
    }

    [Fact]
    public void APopupWaitsWhileALinkOpensASong()
    {
        Open();
        Publish("question", Question);
        Analytics.Track("song_heard", "song", "Row the boat");
        Host.StepUntil(() => IsShown("Did you like Row the boat?"));
        Host.OpenLink("tirro://karaoke/101/player/");
        Host.StepUntil(() => !IsShown("Did you like Row the boat?"));
        // Going back is only meaningful once the song's page has been reached, so the navigation
        // has to end first.
        Host.StepUntil(static () => !RouterSingleton.LatestNavigation.IsPending);
        Host.Step(60);
        // After 60 more steps the popup must still be hidden, which shows that it waits for the
        // way back and not just for the end of the navigation.
        Assert.False(IsShown("Did you like Row the boat?"));
        RouterSingleton.GoBack();
        Host.StepUntil(() => IsShown("Did you like Row the boat?"));
        Host.Step(40);
        Host.Click(Host.FindMiddle("Main"));
        Host.StepUntil(() => IsShown("We are glad."));
    }

    /// <summary>Uses the workflow that is part of the server.</summary>
    [Fact]
    public void ChoosingABaritoneOffersItsPath()
    {
        Open("settings/tuning/");
        Host.Click("Baritone");
        Host.StepUntil(() => IsShown("A path of its own"));
        Host.Step(40);
        Host.Click(Host.FindMiddle("Main"));
        Host.StepUntil(static () => RouterSingleton.CurrentUrl.StartsWith("learn/", StringComparison.Ordinal));
        RouterSingleton.PushUrl("settings/tuning/");
        Host.WaitFor("Low G");
        Host.Step(60);
        Host.Click("Low G");
        Host.StepUntil(() => IsShown("Another path again"));
    }

    [Fact]
    public void TheDefaultDelegateShowsTemplatesOfTheServer()
    {
        Open();
        DefaultWorkflowDelegate effects = new();
        (int Index, string? Button) answer = default;
        effects.AssetProvider.Text("IAM/ModalWithButton.xml")
            .Then(xml => effects.ShowTemplate("IAM/ModalWithButton", new Dictionary<string, string>(), xml, "test"))
            .Then(given => answer = given);
        Host.StepUntil(static () => PopupManager.Instance!.IsPopupOpen);
        Host.Step(40);
        Host.Click(Host.FindMiddle("Main"));
        // The answer starts as (0, null), so this wait can't end before the click has been
        // handled.
        Host.StepUntil(() => answer == (-1, "OK"));
        effects.Route("learn/");
        effects.Route("https://tirro.example/");
        effects.Route("file:///etc/hosts");
        Host.StepUntil(() => IsShown("Courses"));
        // Of the three routes, only the web address is handed to the system: "learn/" opens a page
        // inside the application, and the file address is not opened.
        Assert.Equal(["https://tirro.example/"], Host.OpenedUrls);
    }

    private void Publish(string id, string json)
    {
        Wait(Cloud.Workflows.Root.Child("tov/v1/flows").Child(id).PublishAsync(JsonNode.Parse(json)));
        // The running program takes up a published workflow some time later, and an event tracked
        // before that would find no trigger.
        Host.WaitUntil(() => ServiceManager.GetInstance<WorkflowVirtualMachine>()?.Library.ProgramOf(id) is not null);
    }

    private bool IsShown(string text) => Host.Stage.Scenes.FindAll<TextLabel>().Exists(t => t.Text == text);
}
