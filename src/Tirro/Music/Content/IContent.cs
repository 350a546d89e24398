namespace Modules.Content.Music;

/// Something that stands in a list of music.
public interface IContent;

/// Opens into a list of its own.
public interface IExpandableContent<T> : IContent
{
    string Title { get; }

    ICollection<T> Contents { get; }
}

/// An advertisement among the songs.
public interface IUpgradeBannerContent : IContent;
