namespace Gallery;

/// <summary>The services of the gallery. They can only be set up once per program, so only one scene can have its
/// own.</summary>
internal static class Services
{
    /// <param name="isOnce">The scene can't be opened a second time either.</param>
    public static SceneObject Of(string scene, Func<SceneObject> build, bool isOnce = false)
    {
        var settled = Stage.GetState<ServiceOwner>();
        if (settled.By is not null && (isOnce || settled.By != scene))
        {
            return new("Settled")
            {
                new Canvas(), PageFrame.Background(),
                Parts.Text(
                    $"\"{settled.By}\" has settled the services of this run. "
                    + $"Start the gallery anew to see \"{scene}\".",
                    "Title 1", 20, 80, width: 372),
            };
        }

        settled.By = scene;
        return build();
    }

    private sealed class ServiceOwner
    {
        public string? By { get; set; }
    }
}
