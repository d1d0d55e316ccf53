using System.Reflection;
using System.Xml.Linq;

namespace Engine;

internal sealed partial class ViewBuilder
{
    private void SetMembersFromAttributes(object target, Node node, XElement element)
    {
        foreach (var attribute in element.Attributes().Where(attribute => attribute.Name != "class" && attribute.Name != "id"))
            SetMemberFromAttribute(target, node, element, attribute);
    }

    private void SetMemberFromAttribute(object target, Node node, XElement element, XAttribute attribute)
    {
        var name = attribute.Name.LocalName;
        var value = attribute.Value;
        var member = MemberSettableInViewFile.Find(target, name)
            ?? throw new FormatException($"{target.GetType().Name} has no member '{name}'");
        var type = ViewAttributeParser.GetCollectionItemType(member.Type) ?? member.Type;
        var isReference = type == typeof(Node) || type.IsAssignableTo(typeof(Component)) || type.IsInterface;
        if (isReference)
        {
            _bindingsToRunAfterBuilding.Add((element, () => SetMemberToNamedNodes(member, type, target, node, value)));
            return;
        }
        member.SetValue(target, ViewAttributeParser.ParseAsType(value, member.Type));
        if (target is ScrollView scrollView && name == "horizontal")
            DisableDefaultVerticalScrolling(scrollView, element);
    }

    private static void DisableDefaultVerticalScrolling(ScrollView scrollView, XElement element)
    {
        var scrollsOnlySideways = scrollView.Horizontal && element.Attribute("vertical") is null;
        if (scrollsOnlySideways)
            scrollView.Vertical = false;
    }

    private static void SetMemberToNamedNodes(MemberSettableInViewFile member, Type type, object target, Node node, string paths)
    {
        foreach (var path in paths.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            var namedNode = FindNamedNode(node, path.TrimStart('#'));
            member.SetValueOrAddToCollection(GetReplacementComponentOrSelf(target), GetNodeOrComponent(type, namedNode));
        }
    }

    /// <summary>
    /// Creates the object that a "data" element describes, and stores it in the owner's member that the element's id names. If this member
    /// is a list, the object is added to it.
    /// </summary>
    private void CreateDataObjectAndSetMember(Node node, XElement element)
    {
        var id = (string?)element.Attribute("id") ?? throw new FormatException("'data' needs an id");
        var owner = node.Components.LastOrDefault(component => MemberSettableInViewFile.Find(component, id) is not null)
            ?? throw new FormatException($"no class of this node has a member '{id}'");
        var member = MemberSettableInViewFile.Find(owner, id)!;
        var className = (string?)element.Attribute("class");
        var memberType = ViewAttributeParser.GetCollectionItemType(member.Type) ?? member.Type;
        var type = className is null ? memberType : ViewFactory.GetClassByName(className);
        var data = Activator.CreateInstance(type, nonPublic: true)!;
        SetMembersFromAttributes(data, node, element);
        member.SetValueOrAddToCollection(owner, data);
    }

    /// <summary>
    /// Returns the nearest node with a name. The descendants of the given node are searched first, then those of its parent, and so on. "."
    /// returns the given node itself.
    /// </summary>
    private static Node FindNamedNode(Node from, string path)
    {
        if (path == ".")
            return from;
        for (var node = from; node is not null; node = node.Parent)
        {
            var descendant = node.FindDescendant(path);
            if (descendant is not null)
                return descendant;
            if (node.Name == path)
                return node;
        }
        throw new FormatException($"there is no node '{path}'");
    }

    private static object GetNodeOrComponent(Type type, Node node)
    {
        if (type == typeof(Node))
            return node;
        var component = node.Components.FirstOrDefault(type.IsInstanceOfType);
        if (component is null && type == typeof(Label))
            component = FindLabel(node);
        if (component is null && (type == typeof(Group) || type == typeof(Sorting)))
            component = GetOrAddComponent(node, type);
        return component ?? throw new FormatException($"'{node.Name}' has no {type.Name}");
    }

    /// <summary>Returns the given component or, if an instance of a subclass has replaced it on its node, that instance.</summary>
    private static object GetReplacementComponentOrSelf(object target) =>
        target is Component component ? component.Node.Components.First(target.GetType().IsInstanceOfType) : target;

    /// <summary>
    /// Returns the game's components on the node and its ancestors within this view, nearest first. If <paramref name="parentsFirst"/> is
    /// true, the node's own components come last.
    /// </summary>
    private IEnumerable<Component> FindNonEngineComponentsOnNodeAndParents(Node node, bool parentsFirst)
    {
        var nodes = new List<Node>();
        for (var ancestor = node.Parent; ancestor is not null && _elementsByNode.ContainsKey(ancestor); ancestor = ancestor.Parent)
            nodes.Add(ancestor);
        nodes.Insert(parentsFirst ? nodes.Count : 0, node);
        return nodes.SelectMany(owner => owner.Components).Where(IsNonEngineComponent);
    }

    private static bool IsNonEngineComponent(Component component) => component.GetType().Assembly != typeof(Node).Assembly;

    private void SetMembersNamedByIds(string ids, Node node, Component? boundComponent)
    {
        foreach (var id in ids.Split(' '))
            SetMemberNamedById(id, node, boundComponent);
    }

    private void SetMemberNamedById(string id, Node node, Component? boundComponent)
    {
        var idParts = id.Split('.');
        var hasClassName = idParts.Length == 2;
        var className = hasClassName ? idParts[0] : null;
        var memberName = hasClassName ? idParts[1] : id;
        var isIdOfNode = boundComponent is null;
        var owner = FindNonEngineComponentsOnNodeAndParents(node, parentsFirst: isIdOfNode)
            .Where(component => component != boundComponent && MemberSettableInViewFile.Find(component, memberName) is not null)
            .FirstOrDefault(component => className is null || ViewFactory.GetClassByName(className).IsInstanceOfType(component));
        if (owner is null)
        {
            if (!IsInStandaloneTemplate(node))
                throw CreateMissingMemberError(id, node, boundComponent);
            return;
        }
        var member = MemberSettableInViewFile.Find(owner, memberName)!;
        var memberType = ViewAttributeParser.GetCollectionItemType(member.Type) ?? member.Type;
        var value = boundComponent is null ? GetNodeOrComponent(memberType, node) : GetReplacementComponentOrSelf(boundComponent);
        member.SetValueOrAddToCollection(owner, value);
    }

    private FormatException CreateMissingMemberError(string id, Node node, Component? boundComponent)
    {
        // The message lists the searched classes, because the id may be right in a template, while the view that uses the template has the
        // wrong class.
        var classes = FindNonEngineComponentsOnNodeAndParents(node, parentsFirst: false)
            .Where(component => component != boundComponent)
            .Select(component => component.GetType().Name);
        return new FormatException($"no class above has a member '{id}' ({string.Join(", ", classes)})");
    }

    private void ConnectClickToMethod(string methodName, Node node)
    {
        foreach (var owner in FindNonEngineComponentsOnNodeAndParents(node, parentsFirst: false))
        {
            var method = FindClickMethod(owner, methodName);
            if (method is null)
                continue;
            var arguments = Array.ConvertAll(method.GetParameters(), parameter => parameter.DefaultValue);
            node.GetComponent<Button>()!.Clicked += () =>
            {
                var result = method.Invoke(owner, BindingFlags.DoNotWrapExceptions, null, arguments, null);
                (result as Task)?.FireAndForget();
            };
            return;
        }
        if (!IsInStandaloneTemplate(node))
            throw new FormatException($"no class above has a method '{methodName}'");
    }

    private static MethodInfo? FindClickMethod(Component owner, string name)
    {
        // Reflection finds private methods of a base class only on the base class itself.
        for (var type = owner.GetType(); type is not null; type = type.BaseType)
        {
            var method = type.GetMethods(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic)
                .Where(method => method.Name == name && method.GetParameters().All(parameter => parameter.IsOptional))
                .MinBy(method => method.GetParameters().Length);
            if (method is not null)
                return method;
        }
        return null;
    }

    // True if a template is checked without the view that uses it. The class to which the template's names refer is then missing.
    private bool IsInStandaloneTemplate(Node node)
    {
        var root = _builtNodes[0].Node;
        return node == root || !root.Components.Any(IsNonEngineComponent);
    }
}
