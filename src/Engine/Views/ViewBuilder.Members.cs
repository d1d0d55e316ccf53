using System.Reflection;
using System.Xml.Linq;

namespace Engine;

internal sealed partial class ViewBuilder
{
    private void SetMembers(object target, Node node, XElement element)
    {
        foreach (var attribute in element.Attributes().Where(attribute => attribute.Name != "class" && attribute.Name != "id"))
            SetMember(target, node, element, attribute);
    }

    private void SetMember(object target, Node node, XElement element, XAttribute attribute)
    {
        var (name, value) = (attribute.Name.LocalName, attribute.Value);
        var member = ViewMember.Find(target, name) ?? throw new FormatException($"{target.GetType().Name} has no member '{name}'");
        var wanted = ViewValues.GetElementType(member.Type) ?? member.Type;
        if (wanted != typeof(Node) && !wanted.IsAssignableTo(typeof(Component)) && !wanted.IsInterface)
        {
            member.SetValue(target, ViewValues.Parse(value, member.Type));
            if (target is ScrollView { Horizontal: true } scroll && name == "horizontal" && element.Attribute("vertical") is null)
                scroll.Vertical = false;
            return;
        }
        _deferredBindings.Add((element, () =>
            {
                foreach (var path in value.Split(' ', StringSplitOptions.RemoveEmptyEntries))
                    member.SetOrAppendValue(
                        GetReplacementOrSelf(target),
                        GetNodeOrComponent(wanted, FindNamedNode(node, path.TrimStart('#')))
                    );
            }));
    }

    /// <summary>A plain object for a member of one of the owners.</summary>
    private void AddDataObject(object[] owners, Node node, XElement element)
    {
        var id = (string?)element.Attribute("id") ?? throw new FormatException("'data' needs an id");
        var owner = Array.Find(owners, owner => ViewMember.Find(owner, id) is not null)
            ?? throw new FormatException($"no class of this node has a member '{id}'");
        var member = ViewMember.Find(owner, id)!;
        var type = (string?)element.Attribute("class") is { } name
            ? Views.FindClass(name)
            : ViewValues.GetElementType(member.Type) ?? member.Type;
        var data = Activator.CreateInstance(type, nonPublic: true)!;
        SetMembers(data, node, element);
        member.SetOrAppendValue(owner, data);
    }

    /// <summary>The nearest node of a name: below the given one, else below its parent, and so on. "." is the node itself.</summary>
    private static Node FindNamedNode(Node from, string path)
    {
        if (path == ".")
            return from;
        for (var node = from; node is not null; node = node.Parent)
            if ((node.FindDescendant(path) ?? (node.Name == path ? node : null)) is { } found)
                return found;
        throw new FormatException($"there is no node '{path}'");
    }

    private static object GetNodeOrComponent(Type type, Node node) =>
        type == typeof(Node)
            ? node
            : node.Components.FirstOrDefault(type.IsInstanceOfType)
                ?? (
                    type == typeof(Label) ? FindLabel(node)
                    : type == typeof(Group) || type == typeof(Sorting) ? GetOrAddComponent(node, type)
                    : null
                )
                ?? throw new FormatException($"'{node.Name}' has no {type.Name}");

    /// <summary>A component that a subclass has replaced since is that subclass now.</summary>
    private static object GetReplacementOrSelf(object target) =>
        target is Component component ? component.Node.Components.First(target.GetType().IsInstanceOfType) : target;

    /// <summary>The game's components above a node, nearest first, as far as this view reaches; its own come last.</summary>
    private IEnumerable<Component> FindOwners(Node node, bool ownFirst)
    {
        var above = new List<Node>();
        for (var outer = node.Parent; outer is not null && _elementsByNode.ContainsKey(outer); outer = outer.Parent)
            above.Add(outer);
        above.Insert(ownFirst ? 0 : above.Count, node);
        return above.SelectMany(each => each.Components).Where(component => component.GetType().Assembly != typeof(Node).Assembly);
    }

    private void BindToOwner(string ids, Node node, Component? given)
    {
        foreach (var id in ids.Split(' '))
        {
            var (className, name) = id.Split('.') is [var first, var second] ? (first, second) : (null, id);
            var owner = FindOwners(node, ownFirst: given is not null)
                .FirstOrDefault(component =>
                    component != given
                    && ViewMember.Find(component, name) is not null
                    && (className is null || Views.FindClass(className).IsInstanceOfType(component))
                );
            if (owner is null)
            {
                if (HasOwner(node))
                {
                    // The line may stand in a template, and the fault in the view that uses it.
                    var classes = FindOwners(node, ownFirst: true)
                        .Where(component => component != given)
                        .Select(component => component.GetType().Name);
                    throw new FormatException($"no class above has a member '{id}' ({string.Join(", ", classes)})");
                }
                continue;
            }
            var member = ViewMember.Find(owner, name)!;
            member.SetOrAppendValue(
                owner,
                given is null
                    ? GetNodeOrComponent(ViewValues.GetElementType(member.Type) ?? member.Type, node)
                    : GetReplacementOrSelf(given)
            );
        }
    }

    private void BindClick(string name, Node node)
    {
        foreach (var owner in FindOwners(node, ownFirst: true))
        {
            for (var type = owner.GetType(); type is not null; type = type.BaseType)
            {
                var method = type.GetMethods(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic)
                    .Where(method => method.Name == name && method.GetParameters().All(parameter => parameter.IsOptional))
                    .MinBy(method => method.GetParameters().Length);
                if (method is null)
                    continue;
                var arguments = Array.ConvertAll(method.GetParameters(), parameter => parameter.DefaultValue);
                node.GetComponent<Button>()!.Clicked += () =>
                    (method.Invoke(owner, BindingFlags.DoNotWrapExceptions, null, arguments, null) as Task)?.FireAndForget();
                return;
            }
        }
        if (HasOwner(node))
            throw new FormatException($"no class above has a method '{name}'");
    }

    // A template shown or checked by itself has no class at its root: its names are meant for whoever uses it.
    private bool HasOwner(Node node) =>
        _builtNodes[0].Node.Components.Any(component => component.GetType().Assembly != typeof(Node).Assembly)
        && node != _builtNodes[0].Node;
}
