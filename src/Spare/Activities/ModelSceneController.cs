using Orvo.Concurrency;
using Orvo.Core.Extensions.Promise;

namespace Tamsil.Scene;

using Orvo.Core;

/// <summary>Keeps the scenes of the current activity loaded, and unloads those that only other activities need. The
/// activity is the class of the model's value. Scenes that aren't configured stay as they are.</summary>
public sealed class ModelSceneController<TModel> : DynamicDisposable
{
    private readonly ModelSceneConfiguration _configuration;
    private readonly HashSet<string> _controlledScenes;
    private readonly SingleQueueAsync _loaderQueue = new();

    public ModelSceneController(IObservable<TModel> currentActivity, ModelSceneConfiguration configuration)
    {
        _configuration = configuration;
        _controlledScenes = [.. configuration.ActivityScenes.SelectMany(static entry => entry.LoadScenes)];
        SubscribeForLifetime(
            currentActivity.Cursor(static activity => activity?.GetType().Name ?? ""), OnActivityChanged);
    }

    private void OnActivityChanged(string activity)
    {
        HashSet<string> neededScenes =
        [
            .. _configuration.ActivityScenes.Where(entry => entry.Name == activity)
                .SelectMany(static entry => entry.LoadScenes),
        ];
        _loaderQueue.Enqueue(async () =>
        {
            try
            {
                await LoadScenes(neededScenes);
            }
            catch (Exception error)
            {
                Log.Error(error);
            }
        });
    }

    private async Task LoadScenes(HashSet<string> neededScenes)
    {
        var scenes = Stage.Running.Scenes;
        // Scenes that were added to the configuration later are controlled from their first use on.
        _controlledScenes.UnionWith(neededScenes);
        Engine.Scene[] loadedScenes = [.. scenes.Loaded.Where(scene => _controlledScenes.Contains(scene.Name))];
        var missingScenes = neededScenes.Except(loadedScenes.Select(static scene => scene.Name));
        foreach (var loaded in await Task.WhenAll(missingScenes.Select(name => scenes.Open(name).GetTask())))
        {
            foreach (var transition in loaded.GetAllOnRoots<SceneTransitionController>())
                transition.SceneDidLoad();
        }

        var unneededScenes = loadedScenes.Where(scene => !neededScenes.Contains(scene.Name)).ToArray();
        await Task.WhenAll(unneededScenes.SelectMany(static scene => scene.GetAllOnRoots<SceneTransitionController>())
            .Select(static transition => transition.ScenePrepareUnload()));
        await Task.WhenAll(unneededScenes.Select(scene => scenes.Close(scene.Name).GetTask()));
    }
}
