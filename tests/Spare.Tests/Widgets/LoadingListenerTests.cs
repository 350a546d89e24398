/*
 * Checks when a LoadingListener reports activation and disabling: both callbacks write to one
 * list, so the final comparison covers their number and order across a repeated name, a direct
 * Disable and a long wait.
 */
namespace Spare.Tests;

public sealed class LoadingListenerTests : ApplicationTest
{
    [Fact]
    public void StaysActiveUntilTheLastLoaderEnds()
    {
        LoadingListener listener = new();
        List<string> events = [];
        listener.OnActivate.AddListener(() => events.Add("begin"));
        listener.OnDisable.AddListener(() => events.Add("end"));
        Show(new SceneObject("Listener") { listener });
        listener.AddLoader("a");
        listener.AddLoader("a");
        listener.RemoveLoader("a");
        listener.RemoveLoader("a");
        listener.Disable();
        listener.AddLoader("b");
        Host.Step(185);
        listener.AddLoader("c");
        Assert.Equal(["begin", "begin", "end", "begin"], events);
    }
}
