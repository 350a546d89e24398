namespace Gallery;

/// <summary>Something to look at and to try: its name in the list, and what it shows.</summary>
public sealed record GalleryScene(string Name, Func<SceneObject> Build);
