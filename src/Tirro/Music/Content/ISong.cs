namespace Modules.Content.Music;

/// <summary>A song of the catalog. Its music, recordings and bars are separate.</summary>
public interface ISong : IContent
{
    string Title { get; }

    /// <summary>The artist who is known for the song.</summary>
    string Artist { get; }

    string Id { get; }

    List<string> Tags { get; }

    /// <summary>The titles of the song's categories.</summary>
    List<string> Categories { get; }

    DateTime CreatedDate { get; }
}
