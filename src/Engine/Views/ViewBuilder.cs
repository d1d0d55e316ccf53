/*
 * Turns a view's XML into a tree of nodes in two phases. Build creates the root, and BuildNode
 * then works down the elements: template, components, attributes, children. Whatever refers to
 * other nodes is queued in _bindingsToRunAfterBuilding and runs after the tree is complete and
 * pictures have their size. The collections describe a single build, so each view needs a new
 * builder.
 */
using System.Xml.Linq;

namespace Engine;

/// <summary>
/// Builds the nodes and components of a view and of the templates that it uses. It does not call the components' hooks, such as OnCreate.
/// </summary>
internal sealed partial class ViewBuilder
{
    private readonly List<(XElement Element, Action Work)> _bindingsToRunAfterBuilding = [];
    /// <summary>
    /// Holds the last element applied to each node, so an element that uses a template replaces the
    /// template's root here. Searches through ancestors stop at the first node that is not a key.
    /// </summary>
    private readonly Dictionary<Node, XElement> _elementsByNode = [];
    private readonly Dictionary<Node, Node> _childContainersByTemplateRoot = [];
    /// <summary>
    /// A node has one entry for each element applied to it, for example two if it uses a template.
    /// The first entry belongs to the view's root, because a node is added before its children.
    /// </summary>
    private readonly List<(Node Node, XElement Element, List<XAttribute> Attributes)> _builtNodes = [];

    public Node Build(string view, Node? parent)
    {
        // Read before the node is created, so an unknown view leaves nothing to destroy.
        var source = ViewFactory.ViewFiles.GetRootElement(view);
        var node = new Node(Path.GetFileName(view), parent);
        try
        {
            BuildNode(node, source);
            foreach (var (builtNode, element, _) in _builtNodes)
                RunAndAddFileAndLineToErrors(element, () => ResizeToSprite(builtNode));

            // References between nodes and components are resolved last, when all of them exist.
            foreach (var (element, work) in _bindingsToRunAfterBuilding)
                RunAndAddFileAndLineToErrors(element, work);
            if (ViewReloader.IsEnabled)
                ViewReloader.TrackView(view, _builtNodes);
            return node;
        }
        catch (ViewException)
        {
            node.Destroy();
            throw;
        }
    }

    /// <summary>
    /// The query runs only when it is enumerated, so call it after Build and read the results
    /// before the nodes are destroyed.
    /// </summary>
    public IEnumerable<string> FindErrorsForUnsetFields() =>
        from source in _elementsByNode
        from component in source.Key.Components
        from member in MemberSettableInViewFile.FindUnsetFields(component)
        select $"{ViewFiles.GetFileAndLine(source.Value)}: {component.GetType().Name}.{member} is not filled";

    /// <summary>The nodes that were built, each with its XML element and the attributes that were applied to it.</summary>
    public IReadOnlyList<(Node Node, XElement Element, List<XAttribute> Attributes)> BuiltNodes => _builtNodes;

    private static void RunAndAddFileAndLineToErrors(XElement element, Action work)
    {
        try
        {
            work();
        }
        catch (Exception failure) when (failure is not ViewException)
        {
            throw new ViewException($"{ViewFiles.GetFileAndLine(element)}: {failure.Message}");
        }
    }

    private void BuildNode(Node node, XElement element) => RunAndAddFileAndLineToErrors(element, () =>
        {
            // The template is applied first, so that this element can override it.
            if ((string?)element.Attribute("use") is { } template)
                ApplyTemplate(node, template);
            _elementsByNode[node] = element;
            AddComponents(node, element);
            ApplyStylesAndAttributes(node, element);
            // Reached only if neither the view, a template nor an attribute has named the node: a
            // plain "row" is then called "row".
            if (node.Name == "")
                node.Name = (string?)element.Attribute("class") ?? element.Name.LocalName;

            var childContainer = _childContainersByTemplateRoot.GetValueOrDefault(node, node);
            foreach (var child in element.Elements())
                RunAndAddFileAndLineToErrors(child, () => BuildChildElement(node, childContainer, child));
        });

    private void ApplyTemplate(Node node, string template)
    {
        // Named before the template is built, or the class or tag of the template's root would
        // become the name. "parts/slot" gives "slot".
        if (node.Name == "")
            node.Name = Path.GetFileName(template);
        BuildNode(node, ViewFactory.ViewFiles.GetRootElement(template));
    }

    private void ApplyStylesAndAttributes(Node node, XElement element)
    {
        List<XAttribute> attributes =
        [
            .. ViewFactory.ViewFiles.GetAttributesOfStyles((string?)element.Attribute("style")),
            .. element.Attributes(),
        ];
        _builtNodes.Add((node, element, attributes));
        // The sort is stable and the element's own attributes follow those of its styles, so among
        // attributes of equal rank the element's own value is applied last and wins.
        foreach (var attribute in attributes.OrderBy(GetOrderForApplyingAttribute))
            ApplyAttribute(node, element, attribute);
    }

    private void BuildChildElement(Node node, Node childContainer, XElement child)
    {
        switch (child.Name.LocalName)
        {
            case "with":
                var path = (string?)child.Attribute("path") ?? throw new FormatException("'with' needs a path");
                BuildNode(node.FindDescendant(path) ?? throw new FormatException($"there is no '{path}' in {node.Name}"), child);
                break;
            case "add":
                AddComponentFromElement(node, child);
                break;
            case "data":
                CreateDataObjectAndSetMember(node, child);
                break;
            default:
                // By default a child goes into the container that the template provides;
                // outside="true" puts it directly under the node.
                var isOutsideContainer = (bool?)child.Attribute("outside") == true;
                BuildNode(new Node("", isOutsideContainer ? node : childContainer), child);
                break;
        }
    }

    private static void ResizeToSprite(Node node)
    {
        // Only a node anchored to a point and still without a size takes the sprite's size, so a
        // size from attributes or stretched anchors is kept.
        if (node.SizeRelativeToAnchors == Vector2.Zero && node.AnchorMin == node.AnchorMax)
            node.GetComponent<Picture>()?.ResizeToSprite();
    }
}
