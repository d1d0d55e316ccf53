namespace RibbonRoom;

/// <summary>Starts the authored effects. They are views measured in screen units, whatever they are put under.</summary>
public static class Effects
{
    private const int TutorialOrder = 30;

    public static Vector2 WorldScale => new(1 / Screen.UnitsPerWorldUnit);

    /// <summary>Plays an effect at a place in the world; a burst removes itself when it is over.</summary>
    public static Node Play(string view, Vector2 worldPosition, Node? parent = null)
    {
        var effect = Views.Create(view, parent);
        effect.WorldScale = WorldScale;
        effect.WorldPosition = worldPosition;
        KeepInSight(effect, parent);
        return effect;
    }

    /// <summary>Plays an effect over a counter or an icon that was hit. A popup that opens meanwhile covers both.</summary>
    public static void PlayOver(string view, Node target)
    {
        var (layer, order) = Sorting.Of(target);
        SortingLayerManager.SetObjectSortingData(Play(view, target.WorldRect.Center), layer, order + 1);
    }

    /// <summary>Puts an effect in the middle of a node, to move and grow with it. Items are measured in cells, also on a board in a popup.</summary>
    public static Node Attach(string view, Node parent)
    {
        var effect = Views.Create(view, parent);
        if (parent.GetInParents<ScreenSpace>() is null || parent.GetInParents<ItemControllerBase>() is not null)
            effect.Scale = WorldScale;
        KeepInSight(effect, parent);
        return effect;
    }

    /// <summary>
    /// An effect names the layer that suits the main board. On a board that lies above that, in a popup, it keeps its order among the items.
    /// </summary>
    private static void KeepInSight(Node effect, Node? parent)
    {
        if (parent == null || effect.Get<Sorting>() is not { Layer: { } own } sorting)
            return;
        if (Sorting.Layers.IndexOf(own) < Sorting.Layers.IndexOf(Sorting.Of(parent).Layer))
            sorting.Set(layer: null, sorting.Order);
    }

    /// <summary>During a lesson the board lies under a dim sheet, and its effects must not.</summary>
    public static Node AboveTutorial(this Node effect)
    {
        if (SceneController.Instance?.GameStatus == SceneController.State.TUTORIAL)
            SortingLayerManager.SetObjectSortingData(effect, SortingLayer.Default, TutorialOrder);
        return effect;
    }
}
