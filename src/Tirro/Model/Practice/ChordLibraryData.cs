using Orvo.Persistence;
using static Orvo.Persistence.PersistencePolicy;

namespace Tirro.Model;

/// <summary>The learner's favourite chords, and what they have selected in the chord library.</summary>
[GenerateCursors]
public sealed record ChordLibraryData
{
    [Persist(UserProfile, "tirro.model/favourite_chords")]
    public List<string> FavouriteChords { get; init; } = [];

    [Persist(Device, "tirro.model/selected_chord")]
    public string SelectedChord { get; init; } = "C";

    [Persist(Device, "tirro.model/dropdown_type")]
    public ChordLibraryDropdownType DropdownType { get; init; }
}
