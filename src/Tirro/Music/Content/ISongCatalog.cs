namespace Modules.Content.Music;

/// All songs that are offered in the learner's country.
public interface ISongCatalog
{
    Action<ISongCatalog>? OnCatalogChanged { get; set; }

    /// The most important first.
    IReadOnlyList<ISongCategory> Categories { get; }

    IReadOnlyList<ISong> Songs { get; }

    IReadOnlyList<IArtist> Artists { get; }

    bool Contains(string id);
}
