namespace Gallery;

/// Something to look at and to try: its name in the list, and what it shows.
public sealed record GalleryScene(string Name, Func<SceneObject> Build);
