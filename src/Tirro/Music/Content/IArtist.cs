/*
 * Describes an artist as an expandable entry with songs and tags.
 */
namespace Modules.Content.Music;

public interface IArtist : IExpandableContent<ISong>
{
    List<string> Tags { get; }
}
