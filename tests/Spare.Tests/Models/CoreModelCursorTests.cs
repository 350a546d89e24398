/*
 * Checks that a provider and the model's owner work on one shared model, by writing through the
 * former and reading through the latter.
 */
using Tirro.Model;

namespace Spare.Tests;

/// <summary>Provides parts of the learner's model to components.</summary>
public sealed class CoreModelCursorTests : StageTest
{
    [Fact]
    public void AllProvidersShareTheModel()
    {
        // Requires that no model is registered yet, so an earlier test must not leave one behind.
        Assert.Throws<InvalidOperationException>(() => CoreModelLocator.CoreModel);
        PlaylistProvider playlists = new();
        TirroModelOwner owner = new();
        // The provider is shown before the owner and must still receive its data.
        Show(new SceneObject("Playlists") { playlists }, new SceneObject("Logic") { owner });

        var kept = playlists.Data!;
        kept.Swap(static all => all.Assoc("x1", PlaylistData.New("Evenings")));
        // Applies the pending update before the model is read.
        MutableObservable.ApplyUpdateBatch();
        var model = ReactiveDataSource<TirroModel>.ObtainFor(owner);
        Assert.Same(CoreModelLocator.CoreModel, model);
        Assert.Equal("Evenings", model!.Value.MySongs.GetPlaylistOrFavorites("x1").name);
    }
}
