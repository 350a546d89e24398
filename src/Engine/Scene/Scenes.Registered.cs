namespace Engine;

public sealed partial class Scenes
{
    private readonly SortedDictionary<int, (string Name, Func<SceneObject> Build)> _listed = [];

    public void Register(int index, string name, Func<SceneObject> build) => _listed.Add(index, (name, build));

    /// <summary>Loads a registered scene as the next frame begins: beside the others or, with <paramref name="alone"/>,
    /// instead of them.</summary>
    public Promise<Scene> Open(int index, bool alone = false) => RunInFrame(() =>
    {
        if (!_listed.TryGetValue(index, out var listed))
            throw new KeyNotFoundException($"There is no scene {index}.");
        while (alone && _loaded.Count > 1)
            Unload(_loaded[^1]);
        return Load(new Scene(listed.Name, index), [listed.Build()]);
    });

    public Promise<Scene> Open(string name, bool alone = false)
    {
        foreach (var (index, listed) in _listed)
        {
            if (listed.Name == name)
                return Open(index, alone);
        }

        return Promise<Scene>.Rejected(new KeyNotFoundException($"There is no scene \"{name}\"."));
    }

    /// <summary>Unloads a scene as the next frame begins.</summary>
    public Promise<Scene> Close(int index) => Close(s => s.Index == index, $"No scene {index} is loaded.");

    public Promise<Scene> Close(string name) => Close(s => s.Name == name, $"No scene \"{name}\" is loaded.");

    private Promise<Scene> Close(Predicate<Scene> which, string otherwise) => RunInFrame(() =>
    {
        var scene = _loaded.Find(which) ?? throw new KeyNotFoundException(otherwise);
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
