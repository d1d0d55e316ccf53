/*
 * Gives a node the components that its XML element asks for. AddComponents first adds the engine
 * components that belong to the element's tag, then one component for each name in its "class"
 * attribute; an "add" child goes through AddComponentFromElement, which also sets members. Both
 * paths end in GetOrAddComponent, which reuses a matching component, so a node that is processed
 * first for a template and then for the element that uses it does not collect duplicates.
 */
using System.Xml.Linq;

namespace Engine;

internal sealed partial class ViewBuilder
{
    private void AddComponents(Node node, XElement element)
    {
        AddComponentsByElementName(node, element.Name.LocalName);
        foreach (var name in ((string?)element.Attribute("class"))?.Split(' ') ?? [])
            GetOrAddComponent(node, ViewFactory.GetClassByName(name));
    }

    private void AddComponentFromElement(Node node, XElement element)
    {
        var className = (string?)element.Attribute("class") ?? throw new FormatException("'add' needs a class");
        var component = GetOrAddComponent(node, ViewFactory.GetClassByName(className));
        SetMembersFromAttributes(component, node, element);
        // The id names a member of another component that is to receive this one. That owner may
        // not exist yet, so the search waits until the whole view is built.
        if ((string?)element.Attribute("id") is { } id)
            _bindingsToRunAfterBuilding.Add((element, () => SetMembersNamedByIds(id, node, component)));
    }

    private void AddComponentsByElementName(Node node, string elementName)
    {
        switch (elementName)
        {
            // "with" arrives here because BuildChildElement passes it to BuildNode for a node that
            // already exists.
            case "node" or "popup" or "with":
                break;
            case "picture":
                GetOrAddComponent<Picture>(node);
                break;
            case "text":
                GetOrAddComponent<Label>(node);
                break;
            case "button":
                GetOrAddComponent<Picture>(node);
                GetOrAddComponent<Button>(node);
                break;
            case "group":
                GetOrAddComponent<Group>(node);
                break;
            case "row":
                // If a "column" element uses a template whose root is a "row", the template's
                // Layout is found again and its Kind changes from Row to Column.
                GetOrAddComponent<Layout>(node).Kind = LayoutKind.Row;
                break;
            case "column":
                GetOrAddComponent<Layout>(node).Kind = LayoutKind.Column;
                break;
            case "grid":
                GetOrAddComponent<Layout>(node).Kind = LayoutKind.Grid;
                break;
            case "scroll":
                GetOrAddComponent<Clip>(node);
                GetOrAddComponent<ScrollView>(node);
                break;
            case "figure":
                GetOrAddComponent<Figure>(node);
                break;
            case "particles":
                GetOrAddComponent<Particles>(node);
                break;
            case "trigger":
                GetOrAddComponent<OverlapTrigger>(node);
                break;
            case "camera":
                GetOrAddComponent<Camera>(node);
                break;
            case "screen":
                GetOrAddComponent<ScreenSpaceRoot>(node);
                node.Size = Screen.Size;
                break;
            default:
                throw new FormatException($"there is no element '{elementName}'");
        }
    }

    private static T GetOrAddComponent<T>(Node node)
        where T : Component => (T)GetOrAddComponent(node, typeof(T));

    // If the node only has a component of a base class, the new component replaces it.
    private static Component GetOrAddComponent(Node node, Type type)
    {
        // A subclass counts as a match: asking for Picture returns an existing component derived
        // from Picture.
        var existing = node.Components.FirstOrDefault(type.IsInstanceOfType);
        if (existing is not null)
            return existing;
        var component =
            Activator.CreateInstance(type, nonPublic: true) as Component ?? throw new FormatException($"{type.Name} is not a component");
        var baseComponent = node.Components.FirstOrDefault(other => type.IsSubclassOf(other.GetType()));
        if (baseComponent is null)
            node.AttachComponent(component);
        else
            ReplaceComponent(node, baseComponent, component);
        return component;
    }

    private static void ReplaceComponent(Node node, Component oldComponent, Component newComponent)
    {
        // Values already set on the old component, for example by a template, carry over. Queued
        // bindings that still hold the old one find its successor through
        // GetReplacementComponentOrSelf.
        MemberSettableInViewFile.CopyMemberValues(oldComponent, newComponent);
        node.DetachComponent(oldComponent);
        node.AttachComponent(newComponent);
    }
}
