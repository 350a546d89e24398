namespace Gallery;

/// <summary>A program settles its services once, so only one scene of the gallery can bring its own.</summary>
internal static class Services
{
    public static SceneObject Of(string scene, Func<SceneObject> build) =>
        (Stage.Of<Settled>().By ??= scene) == scene ? build() : new("Another's services")
        {
            new Canvas(), PageFrame.Ground(),
            Parts.Text($"\"{Stage.Of<Settled>().By}\" has settled the services. Start the gallery anew.",
                "Title 1", 20, 80, width: 372),
        };

    private sealed class Settled
    {
        public string? By { get; set; }
    }
}
