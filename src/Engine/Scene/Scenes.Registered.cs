namespace Engine;

// Loads and unloads registered scenes by their name or index.
public sealed partial class Scenes
{
    private readonly SortedDictionary<int, (string Name, Func<SceneObject> Build)> _registered = [];

    /// <summary>Registers a scene, which is built anew each time it is opened.</summary>
    public void Register(int index, string name, Func<SceneObject> build) => _registered.Add(index, (name, build));

    /// <summary>Loads a registered scene in the next frame: beside the others or, with <paramref name="unloadOthers"/>,
    /// instead of them.</summary>
    public Promise<Scene> Open(int index, bool unloadOthers = false) => RunInFrame(() =>
    {
        if (!_registered.TryGetValue(index, out var registered))
            throw new KeyNotFoundException($"There is no scene {index}.");
        while (unloadOthers && _loaded.Count > 1)
            Unload(_loaded[^1]);
        return Load(new Scene(registered.Name, index), [registered.Build()]);
    });

    public Promise<Scene> Open(string name, bool unloadOthers = false)
    {
        foreach (var (index, registered) in _registered)
        {
            if (registered.Name == name)
                return Open(index, unloadOthers);
        }

        return Promise<Scene>.Rejected(new KeyNotFoundException($"There is no scene \"{name}\"."));
    }

    /// <summary>Unloads a scene in the next frame.</summary>
    public Promise<Scene> Close(int index) => Close(s => s.Index == index, $"No scene {index} is loaded.");

    public Promise<Scene> Close(string name) => Close(s => s.Name == name, $"No scene \"{name}\" is loaded.");

    private Promise<Scene> Close(Predicate<Scene> isMatch, string notFoundMessage) => RunInFrame(() =>
    {
        var scene = _loaded.Find(isMatch) ?? throw new KeyNotFoundException(notFoundMessage);
        Unload(scene);
        return scene;
    });

    private static Promise<Scene> RunInFrame(Func<Scene> work)
    {
        Promise<Scene> done = new();
        MainThread.Post(() =>
        {
            Scene scene;
            try
            {
                scene = work();
            }
            catch (Exception error)
            {
                done.Reject(error);
                return;
            }

            done.Resolve(scene);
        });
        return done;
    }
}
