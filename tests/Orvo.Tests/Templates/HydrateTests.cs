/*
 * Builds object trees from XML templates and checks members, references, parameters, events,
 * pictures and warnings. Most tests call Build, which wraps a content fragment in a full template
 * with the aliases of Types, waits for the promise and returns the root or throws the error. An
 * attribute such as Mover.Count names an alias and a member, while child elements with property-
 * or array- describe nested objects and lists. Mover offers members of many types as targets.
 * Warnings reads the host's log, where the hydrator reports values it could not apply.
 */
using Orvo.Templating;
using Orvo.UI.Visual;

namespace Orvo.Tests.Templates;

public sealed class HydrateTests : ContentTest
{
    /// <summary>
    /// The element name is the type, and "as" is the alias used in the content. Lost points to a
    /// type that cannot be found; declaring it gives no warning, using it does.
    /// </summary>
    private const string Types = """
        <RoundedImage assembly="Engine" as="Box" /><Text assembly="Engine" as="Text" />
        <Toggle assembly="Engine" as="Toggle" />
        <Mover assembly="Orvo.Tests" as="Mover" /><Nowhere.Known assembly="No" as="Lost" />
        <Image assembly="Engine" as="Picture" />
        """;

    public enum Direction
    {
        Left,
        Right,
    }

    /// <summary>
    /// A plain object and not a component, so the hydrator has to create it for Leg and for the
    /// entries of Legs.
    /// </summary>
    public sealed class Leg
    {
        public float Length { get; set; }
        public Mover? Next { get; set; }
    }

    /// <summary>A component with a member of each type.</summary>
    public sealed class Mover : Component
    {
        public int Count { get; set; }
        public double Ratio { get; set; }
        public bool IsOn { get; set; }
        public Direction Way { get; set; }
        public Vector4 Four { get; set; }
        public Matrix4x4 Matrix { get; set; }
        public Region Part { get; set; }
        public Colour Colour { get; set; }
        public SceneObject? Target { get; set; }
        public TextLabel? Label { get; set; }
        public Leg? Leg { get; set; }
        public IReadOnlyList<Leg> Legs { get; set; } = [];
        public int[] Numbers { get; set; } = [];
        /// <summary>
        /// Not public, so a template must leave it alone, and does so without a warning.
        /// </summary>
        internal string Secret { get; set; } = "kept";
        public List<string> Calls { get; } = [];

        public void Hear(string text) => Calls.Add(text);
    }

    public HydrateTests()
    {
        // Types refers to Mover by text only, so the component is made known by name before a
        // template is read.
        ComponentNames.Add<Mover>();
        Show();
    }

    /// <summary>
    /// The text in root becomes attributes of the t element, where parameters are declared. Paths
    /// in parameters therefore start with /t/content. A rejected promise is rethrown, so a failing
    /// test shows the cause.
    /// </summary>
    private SceneObject Build(
        string content, string assets = "", string root = "", params (string Name, string Value)[] parameters)
    {
        var text =
            $"<t {root}><components>{Types}</components><content>{content}</content><assets>{assets}</assets></t>";
        var made = Template.HydrateFrom(text, null, parameters.ToLookup(static p => p.Name, static p => p.Value), Page);
        Host.WaitUntil(() => !made.IsPending);
        return made.IsResolved ? made.Value : throw made.Error!;
    }

    /// <summary>
    /// Takes lines of exactly the level Warning, so errors do not appear here.
    /// </summary>
    private string[] Warnings() =>
        [.. Host.Log.Where(static line => line.Level == LogLevel.Warning).Select(static line => line.Text.Trim())];

    [Fact]
    public void ReadsMembersOfEveryType()
    {
        var mover = Build("""
            <Panel Mover.Count="-3" Mover.Ratio="1.5e2" Mover.IsOn="false" Mover.Way="Right" Mover.Four="1 2 3 4"
                   Mover.Part="10 20 110 70" Mover.Colour="#FF000080" Mover.Target="Later"
                   Mover.Label="[Text]Later/Name" Mover.Secret="lost"
                   Mover.Matrix="0 1 2 3 10 11 12 13 20 21 22 23 30 31 32 33">
              <leg property-="Mover.Leg" Length="7" Leg.Next="~" />
              <legs array-="Mover.Legs"><b property-="_1" Length="2" /><a property-="_0" Length="1" Next="" /></legs>
              <numbers array-="Mover.Numbers" _2="30" _0="10" _1="20" />
              <Later><Name>Hello</Name></Later>
            </Panel>
            """).Get<Mover>()!;
        Assert.Equal((-3, 150.0, true, Direction.Right), (mover.Count, mover.Ratio, mover.IsOn, mover.Way));
        // The text "1 2 3 4" starts with W, followed by X, Y and Z.
        Assert.Equal(new(2, 3, 4, 1), mover.Four);
        // The sixteen numbers are read row by row: M12 is the second, M21 the fifth.
        Assert.Equal((1, 10, 33), (mover.Matrix.M12, mover.Matrix.M21, mover.Matrix.M44));
        // The text gives two corners, not a size: 110 - 10 = 100 wide and 70 - 20 = 50 high.
        Assert.Equal(new(10, 20, 100, 50), mover.Part);
        Assert.Equal(new(1, 0, 0, 128 / 255f), mover.Colour);
        // Later is written further down than the attribute that names it, so references are
        // resolved after the tree has been built.
        Assert.Equal("Later", mover.Target?.Name);
        // The alias in brackets picks a component of the object at that path.
        Assert.Equal("Hello", mover.Label?.Text);
        // "~" means the object that the element belongs to, here the Panel with its Mover.
        Assert.Equal((7, mover), (mover.Leg!.Length, mover.Leg.Next));
        // The index in property- decides the place: the element with _1 comes first in the text
        // but ends up second.
        Assert.Equal([1, 2], mover.Legs.Select(static leg => leg.Length));
        // An empty path leads to the root of the template, whose Mover fits the type of the
        // member.
        Assert.Equal(mover, mover.Legs[0].Next);
        Assert.Equal([10, 20, 30], mover.Numbers);
        Assert.Equal("kept", mover.Secret);
        Assert.Empty(Warnings());
    }

    [Fact]
    public void IgnoresAdditionalValues()
    {
        var root = Build("""
            <Panel rotate="0 60" scale="2 3 " pivot="0 1 0 more"><Name><![CDATA[<b>5 < 6</b>]]></Name></Panel>
            """);
        // Turning by 60 degrees about the vertical axis narrows the width: 2 * cos 60° = 1, while
        // the height stays 3. Rounding to three decimals absorbs the inexact cosine.
        Assert.Equal(new(1, 3), Vector2.Round(root.Rect.Scale * 1000) / 1000);
        // Two values are used, and the rest is dropped unread, even "more", which is no number.
        Assert.Equal(new(0, 1), root.Rect.Pivot);
        Assert.Equal("<b>5 < 6</b>", root.GetBelow<TextLabel>()?.Text);
        Assert.Empty(Warnings());
    }

    [Fact]
    public void WarnsAboutInvalidMembersAndKeepsTheRest()
    {
        var root = Build("""
            <Panel anchor="stretch top" pos="4 x" size="3" Mover.Count="three"
                   Mover.Target="Nobody" Lost.Count="1" active="false">
              <Name Text.Text="Here" anchor="0.25;0.75 middle" />
            </Panel>
            """);
        // The root is active although the template says active="false", and no warning mentions
        // it.
        Assert.True(root.Active);
        // "stretch" spans the width from 0 to 1, and "top" sets both vertical anchors to 1.
        Assert.Equal((new(0, 1), Vector2.One), (root.Rect.AnchorMin, root.Rect.AnchorMax));
        // A semicolon separates minimum and maximum of one axis; "middle" sets both to 0.5.
        Assert.Equal(
            (new(0.25f, 0.5f), new Vector2(0.75f, 0.5f)),
            (root.Children[0].Rect.AnchorMin, root.Children[0].Rect.AnchorMax));
        Assert.Equal("Here", root.GetBelow<TextLabel>()?.Text);
        // The order matters: Mover.Target precedes Lost.Count in the text, but its warning comes
        // last because references are deferred.
        Assert.Equal(
            [
                "Could not set Panel.pos due to The input string 'x' was not in a correct format.",
                "Unknown template property size",
                "Could not set Mover.Count from three due to The input string 'three' was not in a correct format.",
                "[track] Lost was required by template, but is not available at runtime",
                "Could not set Mover.Target from Nobody due to "
                    + "Could not resolve reference 'Panel/Nobody' in template. (deferred)",
            ],
            Warnings());
    }

    [Fact]
    public void FindsATypeInAnotherAssembly()
    {
        const string template = """
            <t>
              <components><Toggle assembly="Old" as="Switch" /></components>
              <content><Panel Switch.IsOn="true" /></content><assets />
            </t>
            """;
        var made = Template.HydrateFrom(template, null, Array.Empty<string>().ToLookup(static name => name), Page);
        Host.WaitUntil(() => !made.IsPending);
        // The value arrives although the assembly in the template is wrong: the type is found by
        // its name in Engine, at the price of one warning.
        Assert.True(made.Value.GetOrAdd<Toggle>().IsOn);
        Assert.StartsWith(
            "[track] Template type Toggle, Old has invalid assembly specification. Using Engine.",
            Assert.Single(Warnings()));
    }

    [Fact]
    public void InsertsParameters()
    {
        // Attributes of the root element map a parameter name to a path in the template. A name
        // beginning with "x:" carries the path itself.
        var root = Build(
            "<Panel><Title /><Button active='False' /></Panel>", "",
            "title='/t/content/Panel/Title/text()' body='/t/content/Panel/Body/text()'",
            ("title", "Hi"), ("body", "New"), ("x:/t/content/Panel/Button/@active", "True"), ("unknown", "x"),
            ("x:/t/content/Panel", "y"));
        // The content has no Body element, so inserting the parameter has to create it, after the
        // existing children.
        Assert.Equal(["Hi", "New"], root.GetAllBelow<TextLabel>().Select(static label => label.Text));
        Assert.True(root.Find("Button")!.Active);
        // The unknown name is ignored silently. The one warning is for the path that ends at an
        // element instead of a text or an attribute.
        Assert.StartsWith("Unable to set [/t/content/Panel, y] due to", Assert.Single(Warnings()));
    }

    [Fact]
    public void MarksThePartsThatTakeParameters()
    {
        var root = Build("<Panel><Name _.parameterName='Title' _.target='~' _.field='Text'>?</Name><Other /></Panel>");
        // The alias _ stands for this component without being declared in the components.
        var designator = Assert.Single(root.GetAllBelow<TemplateParameterDesignator>(withInactive: true));
        Assert.Equal(
            ("Title", root.Find("Name"), "Text"), (designator.ParameterName, designator.Target, designator.Field));
    }

    [Fact]
    public void ConnectsLogicComponents()
    {
        const string template = """
            <t>
              <components>
                <LogicAnd assembly="Orvo" as="All" /><LogicLatch assembly="Orvo" as="Latch" />
                <UIVisibilityPlatformModifier assembly="Orvo" as="Platform" />
              </components>
              <content>
                <Panel All.="">
                  <both property-="All.OnHigh" target="Reward" component="Latch" operation="SetHigh" />
                  <A Latch.=""><on property-="Latch.OnHigh" target="" component="All" operation="SetHigh" /></A>
                  <B Latch.=""><off property-="Latch.OnLow" target="" component="All" operation="SetLow" />
                    <on property-="Latch.OnHigh" target="" component="All" operation="SetHigh" /></B>
                  <Reward Latch.="" />
                  <Other Platform.showOnAndroid="False" />
                </Panel>
              </content>
              <assets />
            </t>
            """;
        // An attribute such as Latch.="" adds the component without setting a member. An empty
        // target means the root, so A and B both drive the LogicAnd on the Panel, whose OnHigh
        // sets the latch of Reward.
        var made = Template.HydrateFrom(template, parent: Page);
        Host.WaitUntil(() => !made.IsPending);
        LogicLatch Latch(string name) => made.Value.Find(name)!.Get<LogicLatch>()!;
        Latch("B").State = false;
        Latch("A").State = true;
        // With B low and A high the conjunction does not hold yet, so Reward must not have been
        // touched.
        Assert.False(Latch("Reward").State);
        Latch("B").State = true;
        Assert.True(Latch("Reward").State);
        Assert.False(made.Value.Find("Other")!.Active);
        Assert.Empty(Warnings());
    }

    [Fact]
    public void BindsEventsToMethodsByName()
    {
        var root = Build("""
            <Panel Mover.=""><Switch Toggle.="">
              <changed property-="Toggle.Changed" target="" component="Mover" operation="Hear" argument="clicked" />
            </Switch></Panel>
            """);
        // The change raises Changed, which calls Hear with the fixed argument of the template and
        // not with the state of the toggle.
        root.GetBelow<Toggle>()!.IsOn = true;
        Assert.Equal(["clicked"], root.Get<Mover>()!.Calls);
    }

    [Fact]
    public void LoadsPicturesBeforeShowingTheTree()
    {
        Texture texture = new(4, 2);
        texture.SetPixels(Enumerable.Repeat(new Colour32(10, 20, 30, 255), 8).ToArray());
        var data = Convert.ToBase64String(texture.ToPng());
        // The first asset is the bare picture. The second is JSON that wraps the same picture and
        // adds a section and a border, both as fractions of the texture.
        var root = Build(
            "<Panel Picture.Sprite='#dot'><Half Picture.Sprite='#half' /></Panel>",
            $$"""
            <asset id='dot' encoding='image/png;base64'>{{data}}</asset>
            <asset id='half' encoding='application/json'>
              {"texture": {"bitmap": "data:image/png;base64,{{data}}", "alphaFromGrayscale": 1},
                "textureRect": "0 0 0.5 1", "border": "0.1 0.2 0.3 0.4"}
            </asset>
            """);
        Assert.Equal(new(4, 2), root.Get<Image>()!.Sprite!.Part.Size);
        var half = root.Find("Half")!.Get<Image>()!.Sprite!;
        // The section "0 0 0.5 1" of a 4 x 2 texture is 0.5 * 4 = 2 wide and 1 * 2 = 2 high.
        Assert.Equal(new(2, 2), half.Part.Size);
        // The first and third fraction are multiplied by the height 2, the second and fourth by
        // the full width 4. Each pair changes places: 0.2 * 4 = 0.8, 0.1 * 2 = 0.2, 0.4 * 4 = 1.6,
        // 0.3 * 2 = 0.6.
        Assert.Equal(new(0.8f, 0.2f, 1.6f, 0.6f), half.Border);
        // The same data gives the same sprite instance, available without waiting.
        Assert.Same(root.Get<Image>()!.Sprite, Hydrate.FetchAsset($"data:image/png;base64,{data}").Value);
    }

    /// <summary>
    /// In order: no assets element, content without an object, an alias given twice, an array-
    /// value without an alias, and XML that ends too early.
    /// </summary>
    [Theory]
    [InlineData("<t><components/><content><a/></content></t>")]
    [InlineData("<t><components/><content/><assets/></t>")]
    [InlineData("<t><components><Text as='a'/><Toggle as='a'/></components><content><a/></content><assets/></t>")]
    [InlineData("<t><components/><content><a><b array-='list'/></a></content><assets/></t>")]
    [InlineData("<t><components/>")]
    public void RejectsInvalidTemplates(string text)
    {
        var objects = Host.Stage.Scenes.Active.Roots.Count;
        Assert.True(Template.HydrateFrom(text).IsRejected);
        Host.Step(2);
        // A rejected template must not leave objects behind in the scene, even after two more
        // frames.
        Assert.Equal(objects, Host.Stage.Scenes.Active.Roots.Count);
    }
}
