namespace Modules.Content.Music;

public interface ISong : IContent
{
    string Title { get; }

    /// <summary>The name of the one who is known for it.</summary>
    string Artist { get; }

    string Id { get; }

    List<string> Tags { get; }

    /// <summary>The titles of the categories that it is in.</summary>
    List<string> Categories { get; }

    DateTime CreatedDate { get; }
}
