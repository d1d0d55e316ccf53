using System.Xml.Linq;

namespace Engine;

internal sealed partial class ViewBuilder
{
    /// <summary>Anchors and pivot come before the offsets that depend on them, and the text after all that shapes it.</summary>
    private static int Rank(XAttribute attribute) =>
        attribute.Name.LocalName switch
        {
            "anchor" or "pivot" or "data" or "horizontal" => 0,
            "rect" or "stretch" => 1,
            "text" or "interactable" => 3,
            _ => 2,
        };

    /// <summary>For a view whose file has changed: gives a living node one attribute anew.</summary>
    public void Reapply(Node node, XElement element, XAttribute attribute) => At(element, () => Apply(node, element, attribute));

    private void Apply(Node node, XElement element, XAttribute attribute)
    {
        var (name, value) = (attribute.Name.LocalName, attribute.Value);
        if (ApplyPlacement(node, name, value))
            return;
        switch (name)
        {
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
                node.HitPadding = ViewValues.Numbers(value)[0];
                break;
            case "layer":
                Ensure<Sorting>(node).Layer = value;
                break;
            case "order":
                Ensure<Sorting>(node).Order = (int)ViewValues.Numbers(value)[0];
                break;
            case "mask":
                Ensure<Clip>(node).Radius = ViewValues.Numbers(value)[0];
                break;
            case "flex":
                Ensure<LayoutItem>(node).Flex = ViewValues.Numbers(value)[0];
                break;
            case "ignore-layout":
                Ensure<LayoutItem>(node).Ignored = bool.Parse(value);
                break;
            case "alpha" when node.Get<Visual>() is null:
                Ensure<Group>(node).Alpha = ViewValues.Numbers(value)[0];
                break;
            case "slot":
                _slots[RootOf(node, element)] = node;
                break;
            case "id":
                if (element.Name != "with" && element.Attribute("name") is null && element.Parent is not null)
                    node.Name = value.Split(' ')[0].Split('.')[^1];
                _afterwards.Add((element, () => Bind(value, node, given: null)));
                break;
            case "click":
                Ensure<Button>(node);
                _afterwards.Add((element, () => BindClick(value, node)));
                break;
            case "text" when Captioned(node) is { } label:
                if (value.StartsWith('@'))
                    label.Key = ViewValues.CheckedKey(value);
                else
                    label.Text = value.Replace("\\n", "\n");
                break;
            default:
                // What a button does not know is meant for its caption: font-size, outline.
                var target = node.Components.FirstOrDefault(component => ViewMember.Find(component, name) is not null)
                    ?? (
                        node.Get<Button>() is not null && Captioned(node) is { } caption && ViewMember.Find(caption, name) is not null
                            ? caption
                            : null
                    )
                    ?? throw new FormatException($"<{element.Name}> has nothing named '{name}'");
                SetMember(target, node, element, attribute);
                break;
        }
    }

    private static bool ApplyPlacement(Node node, string name, string value)
    {
        switch (name)
        {
            case "pos":
                node.AnchoredPosition = ViewValues.ToVector(value);
                break;
            case "size":
                node.SizeDelta = ViewValues.ToVector(value);
                break;
            case "pivot":
                node.Pivot = ViewValues.ToShares(value);
                break;
            case "rotation":
                node.Rotation = ViewValues.Numbers(value)[0];
                break;
            case "flipped":
                node.Flipped = bool.Parse(value);
                break;
            case "scale":
                node.Scale = value == "world" ? new Vector2(1 / Screen.UnitsPerWorldUnit) : ViewValues.ToVector(value);
                break;
            case "stretch":
                node.Stretch(ViewValues.ToEdges(value));
                break;
            case "anchor" when !char.IsLetter(value[0]) && ViewValues.Numbers(value) is [var left, var bottom, var right, var top]:
                (node.AnchorMin, node.AnchorMax) = (new Vector2(left, bottom), new Vector2(right, top));
                break;
            case "anchor":
                node.AnchorMin = node.AnchorMax = ViewValues.ToShares(value);
                break;
            case "rect":
                var rect = ViewValues.ToRect(value);
                node.AnchorMin = node.AnchorMax = Vector2.UnitY;
                node.SetOffsets(new Vector2(rect.Min.X, -rect.Max.Y), new Vector2(rect.Max.X, -rect.Min.Y));
                break;
            default:
                return false;
        }
        return true;
    }

    private static Label? Captioned(Node node) => node.Get<Label>() ?? node.GetInChildren<Label>();

    /// <summary>The node on which the root of this element's file stands.</summary>
    private Node RootOf(Node node, XElement element) =>
        _built.Last(built => built.Element == element.Document!.Root && node.IsWithin(built.Node)).Node;
}
