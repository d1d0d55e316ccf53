/*
 * Applies the attributes of XML elements to the nodes built from them. ApplyAttribute first tries
 * the names that place the node, then the names with a fixed meaning, and at last looks for a
 * component member of that name. Attributes that refer to other objects or methods, "id" and
 * "click", only queue an action in _bindingsToRunAfterBuilding. The order number matters because
 * several attributes depend on what earlier ones have set or added.
 */
using System.Xml.Linq;

namespace Engine;

internal sealed partial class ViewBuilder
{
    /// <summary>
    /// Returns a number by which attributes are sorted before they are applied. Anchors and pivot come before the offsets that depend on
    /// them, and the text comes after everything that affects its layout.
    /// </summary>
    private static int GetOrderForApplyingAttribute(XAttribute attribute) =>
        attribute.Name.LocalName switch
        {
            "anchor" or "pivot" or "data" or "horizontal" => 0,
            "rect" or "stretch" => 1,
            "text" or "interactable" => 3,
            _ => 2,
        };

    /// <summary>Applies a single attribute again to an existing node.</summary>
    public void ReapplyAttribute(Node node, XElement element, XAttribute attribute) =>
        RunAndAddFileAndLineToErrors(element, () => ApplyAttribute(node, element, attribute));

    /// <summary>
    /// Throws if the value cannot be parsed or if nothing on the node takes the name.
    /// </summary>
    private void ApplyAttribute(Node node, XElement element, XAttribute attribute)
    {
        var name = attribute.Name.LocalName;
        var value = attribute.Value;
        // Placement names win over component members, so an attribute such as "size" or "scale"
        // never reaches a component's member of the same name.
        var isPlacement = TryApplyTransformAttribute(node, name, value);
        if (isPlacement)
            return;
        switch (name)
        {
            // These set nothing on the node here. They are listed so that they do not fall through
            // to the default case and fail as unknown attributes.
            case "use" or "class" or "style" or "path" or "outside":
                break;
            case "name":
                node.Name = value;
                break;
            case "tag":
                node.Tag = value;
                break;
            case "active":
                node.Active = bool.Parse(value);
                break;
            case "blocks":
                node.BlocksPointer = bool.Parse(value);
                break;
            case "hit-padding":
                node.HitPadding = ViewAttributeParser.ParseNumbers(value)[0];
                break;
            case "layer":
                // Unlike enum members set through ParseAsType, the layer must be spelled exactly
                // as declared, including upper and lower case.
                GetOrAddComponent<Sorting>(node).Layer = Enum.Parse<SortingLayer>(value);
                break;
            case "order":
                // The cast cuts off fractions, so "2.7" becomes 2.
                GetOrAddComponent<Sorting>(node).Order = (int)ViewAttributeParser.ParseNumbers(value)[0];
                break;
            case "mask":
                GetOrAddComponent<Clip>(node).Radius = ViewAttributeParser.ParseNumbers(value)[0];
                break;
            case "flex":
                GetOrAddComponent<LayoutItem>(node).Flex = ViewAttributeParser.ParseNumbers(value)[0];
                break;
            case "ignore-layout":
                GetOrAddComponent<LayoutItem>(node).IsIgnoredByLayout = bool.Parse(value);
                break;
            // Without a Visual, the alpha goes to a Group. With one, the guard fails and the
            // default case sets the alpha member of a component, so the Visual must be on the node
            // before this attribute is applied.
            case "alpha" when node.GetComponent<Visual>() is null:
                GetOrAddComponent<Group>(node).Alpha = ViewAttributeParser.ParseNumbers(value)[0];
                break;
            case "slot":
                // Registers this node as the container for children under the root of its
                // template. A second slot for the same root replaces the first.
                _childContainersByTemplateRoot[FindTemplateRoot(node, element)] = node;
                break;
            case "id":
                // An explicit name wins over the id. Otherwise the node is named after the last
                // part of the first id: "menu.play other" gives "play". The root element and
                // "with" elements keep their names.
                if (element.Name != "with" && element.Attribute("name") is null && element.Parent is not null)
                    node.Name = value.Split(' ')[0].Split('.')[^1];
                _bindingsToRunAfterBuilding.Add((element, () => SetMembersNamedByIds(value, node, boundComponent: null)));
                break;
            case "click":
                // The button is added at once although its method is connected later, so
                // attributes with a higher order number, such as "interactable", already find it.
                GetOrAddComponent<Button>(node);
                _bindingsToRunAfterBuilding.Add((element, () => ConnectClickToMethod(value, node)));
                break;
            // If neither the node nor its descendants have a label, the default case looks for a
            // component with a text member instead.
            case "text" when FindLabel(node) is { } label:
                if (value.StartsWith('@'))
                    label.TextKey = ViewAttributeParser.ParseTextKey(value);
                else
                    label.Text = value.Replace("\\n", "\n");
                break;
            default:
                // Reached by names without a case above and by "alpha" and "text" when their
                // guards fail.
                var target = FindComponentWithMember(node, name)
                    ?? throw new FormatException($"<{element.Name}> has no attribute '{name}'");
                SetMemberFromAttribute(target, node, element, attribute);
                break;
        }
    }

    private static Component? FindComponentWithMember(Node node, string name)
    {
        // The first component that has the member gets the value, so the order of the components
        // decides if several have it.
        var component = node.Components.FirstOrDefault(component => MemberSettableInViewFile.Find(component, name) is not null);
        if (component is not null || node.GetComponent<Button>() is null)
            return component;
        // If a button does not have the member that the attribute sets, the attribute applies to the button's caption.
        var caption = FindLabel(node);
        // Null makes the caller report an unknown attribute. The caption may sit on a descendant
        // of the button's node.
        return caption is not null && MemberSettableInViewFile.Find(caption, name) is not null ? caption : null;
    }

    /// <summary>
    /// Returns false, without touching the node, if the name does not concern placement, so that
    /// the caller goes on with its own cases.
    /// </summary>
    private static bool TryApplyTransformAttribute(Node node, string name, string value)
    {
        switch (name)
        {
            case "pos":
                node.AnchoredPosition = ViewAttributeParser.ParseVector(value);
                break;
            case "size":
                node.SizeRelativeToAnchors = ViewAttributeParser.ParseVector(value);
                break;
            case "pivot":
                node.Pivot = ViewAttributeParser.ParsePivot(value);
                break;
            case "rotation":
                node.Rotation = ViewAttributeParser.ParseNumbers(value)[0];
                break;
            case "flipped":
                node.Flipped = bool.Parse(value);
                break;
            case "scale":
                // "world" shrinks the node by the number of screen units in a world unit, so that
                // content measured in screen units fits the world.
                node.Scale = value == "world" ? new Vector2(1 / Screen.ScreenUnitsPerWorldUnit) : ViewAttributeParser.ParseVector(value);
                break;
            case "stretch":
                node.Stretch(ViewAttributeParser.ParseEdges(value));
                break;
            case "anchor":
                SetAnchors(node, value);
                break;
            case "rect":
                var rect = ViewAttributeParser.ParseRect(value);
                // Both anchors go to the parent's top left corner, so the size does not follow the
                // parent. The rectangle counts y downwards but offsets count upwards, hence the
                // negated and swapped y values: "10 20 100 50" gives offsets from (10, -70) to
                // (110, -20).
                node.AnchorMin = node.AnchorMax = Vector2.UnitY;
                node.SetOffsets(new Vector2(rect.Min.X, -rect.Max.Y), new Vector2(rect.Max.X, -rect.Min.Y));
                break;
            default:
                return false;
        }
        return true;
    }

    private static void SetAnchors(Node node, string value)
    {
        // The first character tells a name from numbers, so the value must not be empty. The four
        // numbers run left, bottom, right, top, unlike the edges of "stretch"; "0 0 1 1" ties the
        // node to the whole area of its parent.
        var isNamedPoint = char.IsLetter(value[0]);
        if (!isNamedPoint && ViewAttributeParser.ParseNumbers(value) is [var left, var bottom, var right, var top])
        {
            node.AnchorMin = new Vector2(left, bottom);
            node.AnchorMax = new Vector2(right, top);
            return;
        }
        // With equal anchors the node is tied to one point: "0.5" is the middle of the parent.
        // Three numbers end up here as well and throw.
        var point = ViewAttributeParser.ParsePivot(value);
        node.AnchorMin = point;
        node.AnchorMax = point;
    }

    /// <summary>
    /// A label on the node itself takes precedence over one further down.
    /// </summary>
    private static Label? FindLabel(Node node) => node.GetComponent<Label>() ?? node.GetComponentInChildren<Label>();

    /// <summary>Returns the node that was built from the root element of the file that contains this element.</summary>
    private Node FindTemplateRoot(Node node, XElement element) =>
        _builtNodes.Last(built => built.Element == element.Document!.Root && node.IsSelfOrDescendantOf(built.Node)).Node;
}
