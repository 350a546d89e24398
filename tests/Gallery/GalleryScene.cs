namespace Gallery;

/// <summary>A scene of the gallery, with its name in the list.</summary>
public sealed record GalleryScene(string Name, Func<SceneObject> Build);
