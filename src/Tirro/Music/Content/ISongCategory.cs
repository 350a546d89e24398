namespace Modules.Content.Music;

/// <summary>A category of songs with similar tags.</summary>
public interface ISongCategory : IExpandableContent<ISong>
{
    Action<ISongCategory>? OnCategoryChanged { get; set; }

    string Id { get; }

    /// <summary>Whether learners see the category.</summary>
    bool Published { get; set; }
}
