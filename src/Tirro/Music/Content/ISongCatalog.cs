namespace Modules.Content.Music;

/// <summary>The songs that are offered in the learner's country.</summary>
public interface ISongCatalog
{
    Action<ISongCatalog>? OnCatalogChanged { get; set; }

    /// <summary>The categories, the most important first.</summary>
    IReadOnlyList<ISongCategory> Categories { get; }

    IReadOnlyList<ISong> Songs { get; }

    IReadOnlyList<IArtist> Artists { get; }

    bool Contains(string id);
}
