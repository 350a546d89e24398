/*
 * Checks how components and cursors get their values from a container. The tests share a number
 * that starts at 1 and is bound in the constructor; most inject a component into the container,
 * change the number, and look at the events, visibility or colours that follow. Others resolve
 * from a container directly.
 */
using Tamsil;
using Tamsil.Injection;
using Tamsil.View;

namespace Spare.Tests;

using Orvo.Core;

public sealed class InjectionTests : StageTest
{
    private readonly Observable<int> _number = new(1);
    private readonly Container _container = new();

    public InjectionTests() => _container.BindCursor(_number);

    [Fact]
    public void AComponentReadsAndWritesTheValueOfItsContainer()
    {
        DiIntViewModelComponent component = new();
        List<int> shown = [];
        component.ValueChanged.AddListener(shown.Add);
        Show(_container.Inject(new("Parent") { new SceneObject("Number") { component } }));

        _number.Value = 2;
        component.SetValue(3);

        // The first 1 is the current value, reported without a change.
        Assert.Equal([1, 2, 3], shown);
        Assert.Equal(3, _number.Value);
    }

    [Fact]
    public void AComponentWithAReadOnlyValueCannotWrite()
    {
        Container container = new();
        // Bound by its read-only interface, the same object can be read but not set through the
        // component.
        container.BindCursor((IObservable<int>)_number);
        DiIntViewModelComponent component = new();
        container.Inject(new("Number") { component });

        Assert.Equal(1, component.Value);
        Assert.Throws<InvalidOperationException>(() => component.SetValue(3));
        // This container has no string, so the injection itself fails.
        Assert.Throws<InvalidOperationException>(
            () => container.Inject(new("Text") { new DiStringViewModelComponent() }));
    }

    [Fact]
    public void BindsDerivedCursors()
    {
        Container inner = new(_container);
        var squares = inner.BindFromDerivedCursorOf<int>("square");
        squares.ViaGetter(n => $"{n * n}");
        // WithId returns another binder and leaves squares as it was, which the last assertion
        // relies on.
        squares.WithId("text").ViaGetter(n => $"{n}");
        inner.BindFromDerivedMutableCursorOf<int>("half")
            .ViaGetterAndSetter(n => n / 2.0, (_, half) => (int)(half * 2));

        // Writing 6 to the half stores (int)(6 * 2) = 12 in the shared number, from which the
        // square becomes 144. The inner container finds that number through its parent.
        inner.ResolveMutableCursor<double>("half").Reset(6);

        Assert.Equal("144", inner.ResolveCursor<string>("square").Value);
        Assert.Equal("12", inner.ResolveCursor<string>("text").Value);
        Assert.Equal(12, inner.ResolveCurrentValue<int>());
        Assert.Equal(new CursorBinder<int>(inner, "square", null), squares);
    }

    [Fact]
    public void DisposesCreatedObjectsWithTheLifetime()
    {
        DynamicDisposable lifetime = new();
        var ended = 0;
        _container.Bind(typeof(IDisposable)).To(_ => new ActionDisposable(() => ended++)).WithLifetime(lifetime);
        // Each call creates a new object, and the lifetime has to dispose both.
        _container.Resolve<IDisposable>();
        _container.Resolve<IDisposable>();

        lifetime.Dispose();

        Assert.Equal(2, ended);
        // A lifetime that has ended accepts no more bindings.
        Assert.Throws<InvalidOperationException>(() => _container.BindObservable<int>().WithLifetime(lifetime));
    }

    [Fact]
    public void ShowsObjectsByValue()
    {
        SceneObject one = new("1"), odd = new("Odd"), two = new("2");
        Show(_container.Inject(new("Switch")
        {
            new DiUIVisibilitySwitchViewModelComponent<int>
            {
                // The value 1 has two cases, and their objects are shown together. An object
                // listed under several values is hidden only when none of its cases match.
                Cases = [new(1, one, odd), new(3, odd), new(2, two), new(1, two)],
            },
            one, odd, two,
        }));

        Assert.Equal((true, true, true), (one.Active, odd.Active, two.Active));
        _number.Value = 3;
        Assert.Equal((false, true, false), (one.Active, odd.Active, two.Active));
        _number.Value = 4;
        Assert.Equal((false, false, false), (one.Active, odd.Active, two.Active));
    }

    [Theory]
    [InlineData(false, "!False, =True")]
    [InlineData(true, "=False, !True, =True, !False")]
    public void AMatchReportsOnlyChanges(bool sendsBoth, string expected)
    {
        List<string> events = [];
        DiValueMatchViewModelComponent<int> match = new()
        {
            MatchValue = 5, AlwaysSendBothEvents = sendsBoth,
            ValueEqual = { value => events.Add($"={value}") }, ValueNotEqual = { value => events.Add($"!{value}") },
        };
        Show(_container.Inject(new("Match") { match }));

        // Going from 1 to 2 is still a mismatch, so it sends nothing; nor does the second
        // SetThisValue.
        _number.Value = 2;
        match.SetThisValue();
        match.SetThisValue();

        Assert.Equal(expected, string.Join(", ", events));
        Assert.Equal(5, _number.Value);
    }

    [Fact]
    public void ColoursTheSelectedTab()
    {
        Image ground = new();
        SelectionColorView<int> tab = new()
        {
            MatchValue = 2, Background = [ground], Selected = new(Colour.White, Colour.Black),
            NotSelected = new(Colour.Black, Colour.White),
        };
        Show(_container.Inject(new("Tab") { ground, tab }));

        tab.SelectThisTab();
        // The colour gets 30 steps to settle. The ground takes the second colour of each pair.
        Host.Step(30);
        Assert.Equal(Colour.Black, ground.Colour);

        _number.Value = 1;
        Host.Step(30);
        Assert.Equal(Colour.White, ground.Colour);
    }
}
