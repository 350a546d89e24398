/*
 * Publishes a workflow while the application runs and follows it on the screen. The event
 * song_heard triggers a popup, and the button that is clicked leads to one of two toasts. Publish
 * has to come before the event and returns only when the virtual machine knows the program;
 * IsShown then looks for the texts.
 */
using Modules.Init;
using Orvo.Remoting.Analytics;
using Ostra.Cloud.Firebase;

namespace Tirro.Tests.Sync;

/// Workflows in the running application.
public sealed class WorkflowTests : ApplicationTest
{
    /// <summary>
    /// ${%song} is filled from the event's parameter, so "Row the boat" gives "Did you like Row the
    /// boat?". OnButton maps a button's label to the next node.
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
    public void AGraphThatIsPublishedMeanwhileAsksAndHearsTheAnswer(string button, string answer)
    {
        Open();
        Publish("question", Question);
        Analytics.Track("song_heard", "song", "Row the boat");
        Host.StepUntil(() => IsShown("Did you like Row the boat?"));
        Host.Step(40);
        Host.Click(Host.MiddleOf(button == "Yes" ? "Main" : "Secondary"));
        Host.StepUntil(() => IsShown(answer));
    }

    private void Publish(string id, string json)
    {
        Wait(Cloud.Workflows.Root.Child("tov/v1/flows").Child(id).PublishAsync(JsonNode.Parse(json)));
        // Also waits while there is no virtual machine yet, as the condition is then false.
        Host.WaitUntil(() => ServiceManager.GetInstance<FirebaseVirtualMachine>()?.Library.ProgramOf(id) is not null);
    }

    private bool IsShown(string text) => Host.Stage.Scenes.FindAll<TextLabel>().Exists(t => t.Text == text);
}
