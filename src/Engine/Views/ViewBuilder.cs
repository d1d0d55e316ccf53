using System.Xml.Linq;

namespace Engine;

/// <summary>Builds one view with the templates that it uses. No hook runs here.</summary>
internal sealed partial class ViewBuilder
{
    private readonly List<(XElement Element, Action Work)> _afterwards = [];
    private readonly Dictionary<Node, XElement> _sources = [];
    private readonly Dictionary<Node, Node> _slots = [];
    private readonly List<(Node Node, XElement Element, List<XAttribute> Attributes)> _built = [];

    public Node Build(string view, Node? parent)
    {
        var source = Views.Files.Root(view);
        var node = new Node(Path.GetFileName(view), parent);
        try
        {
            Fill(node, source);
            foreach (var (each, element, _) in _built)
                At(element, () => TakeOwnSize(each));

            // Names are looked up last: by now every node and class is there, whichever template brought it.
            foreach (var (element, work) in _afterwards)
                At(element, work);
            if (ViewReload.IsOn)
                ViewReload.Remember(view, _built);
            return node;
        }
        catch (ViewException)
        {
            node.Destroy();
            throw;
        }
    }

    public IEnumerable<string> Unfilled() =>
        from source in _sources
        from component in source.Key.Components
        from member in ViewMember.Unfilled(component)
        select $"{ViewFiles.PlaceOf(source.Value)}: {component.GetType().Name}.{member} is not filled";

    /// <summary>What was built, node by node, with the attributes that each got.</summary>
    public IReadOnlyList<(Node Node, XElement Element, List<XAttribute> Attributes)> Built => _built;

    private static void At(XElement element, Action work)
    {
        try
        {
            work();
        }
        catch (Exception failure) when (failure is not ViewException)
        {
            throw new ViewException($"{ViewFiles.PlaceOf(element)}: {failure.Message}");
        }
    }

    private void Fill(Node node, XElement element) => At(element, () =>
        {
            // The template first, then what is said here on top of it.
            if ((string?)element.Attribute("use") is { } template)
            {
                if (node.Name == "")
                    node.Name = Path.GetFileName(template);
                Fill(node, Views.Files.Root(template));
            }
            _sources[node] = element;
            AddWidget(node, element.Name.LocalName);
            foreach (var name in ((string?)element.Attribute("class"))?.Split(' ') ?? [])
                Ensure(node, Views.Class(name));

            List<XAttribute> attributes = [.. Views.Files.Style((string?)element.Attribute("style")), .. element.Attributes()];
            _built.Add((node, element, attributes));
            foreach (var attribute in attributes.OrderBy(Rank))
                Apply(node, element, attribute);
            if (node.Name == "")
                node.Name = (string?)element.Attribute("class") ?? element.Name.LocalName;

            var slot = _slots.GetValueOrDefault(node, node);
            foreach (var child in element.Elements())
                At(child, () => AddChild(node, slot, child));
        });

    private void AddChild(Node node, Node slot, XElement child)
    {
        switch (child.Name.LocalName)
        {
            case "with":
                var path = (string?)child.Attribute("path") ?? throw new FormatException("'with' needs a path");
                Fill(node.Find(path) ?? throw new FormatException($"there is no '{path}' in {node.Name}"), child);
                break;
            case "add":
                var component = Ensure(
                    node,
                    Views.Class((string?)child.Attribute("class") ?? throw new FormatException("'add' needs a class"))
                );
                SetMembers(component, node, child);
                if ((string?)child.Attribute("id") is { } id)
                    _afterwards.Add((child, () => Bind(id, node, component)));
                break;
            case "data":
                AddData(node.Components.Reverse().ToArray(), node, child);
                break;
            default:
                Fill(new Node("", (bool?)child.Attribute("outside") == true ? node : slot), child);
                break;
        }
    }

    private void AddWidget(Node node, string element)
    {
        switch (element)
        {
            case "node" or "popup" or "with":
                break;
            case "picture":
                Ensure<Picture>(node);
                break;
            case "text":
                Ensure<Label>(node);
                break;
            case "button":
                Ensure<Picture>(node);
                Ensure<Button>(node);
                break;
            case "group":
                Ensure<Group>(node);
                break;
            case "row":
                Ensure<Layout>(node).Kind = LayoutKind.Row;
                break;
            case "column":
                Ensure<Layout>(node).Kind = LayoutKind.Column;
                break;
            case "grid":
                Ensure<Layout>(node).Kind = LayoutKind.Grid;
                break;
            case "scroll":
                Ensure<Clip>(node);
                Ensure<ScrollView>(node);
                break;
            case "figure":
                Ensure<Figure>(node);
                break;
            case "particles":
                Ensure<Particles>(node);
                break;
            case "trigger":
                Ensure<OverlapTrigger>(node);
                break;
            case "camera":
                Ensure<Camera>(node);
                break;
            case "screen":
                Ensure<ScreenSpace>(node);
                node.Size = Screen.Size;
                break;
            default:
                throw new FormatException($"there is no element '{element}'");
        }
    }

    private static T Ensure<T>(Node node)
        where T : Component => (T)Ensure(node, typeof(T));

    // A subclass takes the place of the class that a template or an element brought.
    private static Component Ensure(Node node, Type type)
    {
        if (node.Components.FirstOrDefault(type.IsInstanceOfType) is { } existing)
            return existing;
        var component =
            Activator.CreateInstance(type, nonPublic: true) as Component ?? throw new FormatException($"{type.Name} is no component");
        if (node.Components.FirstOrDefault(other => type.IsSubclassOf(other.GetType())) is { } replaced)
        {
            ViewMember.CopyState(replaced, component);
            node.Detach(replaced);
        }
        node.Attach(component);
        return component;
    }

    private static void TakeOwnSize(Node node)
    {
        if (node.SizeDelta == Vector2.Zero && node.AnchorMin == node.AnchorMax)
            node.Get<Picture>()?.UseOwnSize();
    }
}
