using Modules.BuildAutomation;
using Modules.Init;
using Tirro.Shell;

namespace Spare.Tests;

public sealed class LoadingListenerTests : ApplicationTest
{
    [Fact]
    public void WhatLoadsCountsUntilTheLastHasEnded()
    {
        LoadingListener listener = new();
        List<string> heard = [];
        listener.OnActivate.AddListener(() => heard.Add("begin"));
        listener.OnDisable.AddListener(() => heard.Add("end"));
        Show(new SceneObject("Listener") { listener });
        listener.AddLoader("a");
        listener.AddLoader("a");
        listener.RemoveLoader("a");
        listener.RemoveLoader("a");
        listener.Disable();
        listener.AddLoader("b");
        Host.Step(185);
        listener.AddLoader("c");
        Assert.Equal(["begin", "begin", "end", "begin"], heard);
    }
}
