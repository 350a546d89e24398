namespace Modules.Content.Music;

public interface ISong : IContent
{
    string Title { get; }

    /// The name of the one who is known for it.
    string Artist { get; }

    string Id { get; }

    List<string> Tags { get; }

    /// The titles of the categories that it is in.
    List<string> Categories { get; }

    DateTime CreatedDate { get; }
}
