namespace Modules.Content.Music;

/// <summary>Something that stands in a list of music.</summary>
public interface IContent;

/// <summary>Opens into a list of its own.</summary>
public interface IExpandableContent<T> : IContent
{
    string Title { get; }

    ICollection<T> Contents { get; }
}

/// <summary>An advertisement among the songs.</summary>
public interface IUpgradeBannerContent : IContent;
