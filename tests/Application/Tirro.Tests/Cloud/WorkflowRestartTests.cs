/*
 * Runs the program twice over one temporary folder to check that a popup left open at closing
 * counts as answered. Each call of Play builds a host and a cloud, publishes the same workflow,
 * starts the program and then runs its own steps. The first run tracks "go" and stops at the
 * popup. The second tracks nothing, so its toast can only come from the state kept in the folder.
 */
using Backend;
using Modules.Init;
using Orvo.Remoting.Analytics;
using Orvo.Workflow;

namespace Tirro.Tests;

/// <summary>Closes the program while a workflow is waiting.</summary>
public sealed class WorkflowRestartTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("learner-").FullName;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void ClosingTheProgramAnswersItsPopup()
    {
        Play(host =>
        {
            Analytics.Track("go");
            host.StepUntil(() => IsShown(host, "Well?"));
        });
        Play(host => host.StepUntil(() => IsShown(host, "Welcome back")));

        void Play(Action<HeadlessHost> play)
        {
            using HeadlessHost host = new(
                program: new("Test", "example.test") { Folders = Folders.CreateBelow(_folder) });
            using Cloud cloud = new(
                new(Path.Combine(_folder, "cloud.db"), _folder) { ContentFolder = host.Folders.Content });
            Wait(cloud.Configuration.PublishAsync("t3_template_onboarding_rc", ""));
            Wait(cloud.Workflows.Root.Child("tov/v1/flows/w").PublishAsync(JsonNode.Parse("""
                {
                  "deploy": { "public": true }, "namespace": "Orvo.Workflow.V1",
                  "workflow": {
                    "ask": { "type": "Popup", "parameters": { "Title": "Well?" }, "trigger": "go", "next": "say" },
                    "say": { "type": "Toast", "message": "Welcome back" }
                  }
                }
                """)));
            Startup.Begin(host.Stage, cloud);
            ApplicationTest.WaitForOptions(host);
            // The event of the first run needs a loaded workflow to trigger, so play has to wait
            // for "w".
            host.StepUntil(static () =>
                ServiceManager.GetInstance<WorkflowVirtualMachine>()?.Library.ProgramOf("w") is not null);
            play(host);
            // Closing comes before the check, so that exceptions raised while closing can be found
            // too.
            host.Stage.Dispose();
            Assert.Empty(host.DrainExceptions());

            void Wait(Task task) => host.WaitUntil(() => task.IsCompleted);
        }
    }

    private static bool IsShown(HeadlessHost host, string text) =>
        host.Stage.Scenes.FindAll<TextLabel>().Exists(t => t.Text == text);
}
