namespace Modules.Content.Music;

public interface ISongCategory : IExpandableContent<ISong>
{
    Action<ISongCategory>? OnCategoryChanged { get; set; }

    string Id { get; }

    bool Published { get; set; }
}
