/*
 * Checks that merging a guest's progress into an account loses no map entry. Reflection finds the
 * maps that are persisted in the user profile, so a new one is covered without a change here. Each
 * map gets one entry under "guest" in one model and one under "account" in the other, and the
 * merged model must hold both.
 */
using System.Collections;
using System.Reflection;
using Orvo.Persistence;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Tests;

public sealed class GuestMergeTests : CloudTest
{
    /// <summary>Maps that need no merging: this one is always empty.</summary>
    private static readonly string[] OtherMaps = [nameof(PracticeSessionData.PracticeSessionDailyCompletions)];

    /// <summary>Fails for a new map of the model until it is merged, too.</summary>
    [Fact]
    public void KeepsTheEntriesOfBothInEveryMap()
    {
        TirroModel guest = new(), account = new();
        foreach (var (map, owner) in MapsOf(guest))
            AddEntry(map, owner, "guest");
        foreach (var (map, owner) in MapsOf(account))
            AddEntry(map, owner, "account");
        var merged = MapsOf(GuestMerge.Merge(guest, _ => account)).ToArray();
        // Assert.All passes for an empty sequence, so a search that finds no maps has to fail
        // here.
        Assert.NotEmpty(merged);
        // The map's name is part of both texts, so a failure tells which map lost an entry.
        Assert.All(merged, static found => Assert.Equal(
            $"{found.Map.Name}: account, guest",
            $"{found.Map.Name}: {string.Join(", ", KeysOf(found.Map.GetValue(found.Owner)!).Order())}"));
    }

    /// <summary>The maps in the profile, and the records that have them.</summary>
    private static IEnumerable<(PropertyInfo Map, object Owner)> MapsOf(TirroModel model) =>
        from part in typeof(TirroModel).GetProperties()
        let owner = part.GetValue(model)
        from map in part.PropertyType.GetProperties()
        where map.GetCustomAttribute<PersistAttribute>() is { Policy: PersistencePolicy.UserProfile }
            && map.PropertyType.Name == typeof(IAssocable<,>).Name && !OtherMaps.Contains(map.Name)
        select (map, owner);

    private static void AddEntry(PropertyInfo map, object owner, string key)
    {
        var valueType = map.PropertyType.GetGenericArguments()[1];
        // A string has no constructor without parameters, so CreateInstance would throw for it.
        var value = valueType == typeof(string) ? "1" : Activator.CreateInstance(valueType);
        var add = map.PropertyType.GetMethod(nameof(IAssocable<,>.Assoc))!;
        // Assoc returns the map with the new entry, which has to be put back into its record.
        map.SetValue(owner, add.Invoke(map.GetValue(owner), [key, value]));
    }

    private static IEnumerable<string> KeysOf(object map) =>
        ((IEnumerable)map.GetType().GetProperty("Keys")!.GetValue(map)!).Cast<string>();
}
