namespace Modules.Content.Music;

/// <summary>An entry in a list of songs.</summary>
public interface IContent;

/// <summary>An entry that has a list of its own, such as an artist with their songs.</summary>
public interface IExpandableContent<T> : IContent
{
    string Title { get; }

    ICollection<T> Contents { get; }
}

/// <summary>An advertisement among the songs.</summary>
public interface IUpgradeBannerContent : IContent;
