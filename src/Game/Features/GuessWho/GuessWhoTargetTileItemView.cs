/*
 * Initialize counts the items of one kind from the wall's state, and OnItemArrive then adds one
 * per call, so Found can lag behind the wall.
 */
namespace RibbonRoom;

/// <summary>One kind of thing that is sought, and how many of it were found.</summary>
public sealed class GuessWhoTargetTileItemView : Component
{
    public Picture Image = null!;
    public Label Text = null!;
    public Node Tick = null!;

    private int _total;

    public int ID { get; private set; }

    public int Found { get; private set; }

    /// <summary>
    /// The list must not be empty, because its first item supplies the ID and the sprite.
    /// </summary>
    public void Initialize(List<TileArea.Item> items)
    {
        (ID, _total, Found) = (items[0].ID, items.Count, items.Count(item => item.IsFound));
        Image.Sprite = items[0].Thing.Sprite;
        UpdateRatio();
    }

    public void OnItemArrive()
    {
        Found++;
        UpdateRatio();
        _ = AnimationLoop.Named("Punch").StartAnim(Image.Node);
    }

    /// <summary>
    /// 2 of 3 shows "2/3"; 3 of 3 shows the tick instead.
    /// </summary>
    private void UpdateRatio()
    {
        Text.Text = $"{Found}/{_total}";
        Text.Node.SetActive(Found < _total);
        Tick.SetActive(Found >= _total);
    }
}
