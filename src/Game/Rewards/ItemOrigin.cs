namespace RibbonRoom;

/// <summary>What a new item on the board comes from, with what the board needs to greet a discovery.</summary>
public class ItemOrigin : LocationHandler
{
    public bool NewItem { get; set; }

    public TutorialIndex TutorialIndex { get; set; }

    public ItemController? ItemController { get; set; }

    public bool TutorialActive => TutorialIndex != 0;

    public static ItemOrigin Of<T>()
        where T : LocationBase, new() => (ItemOrigin)new ItemOrigin().AddLocation<T>();

    public static ItemOrigin OfPiece(int index)
    {
        var origin = new ItemOrigin();
        origin.AddLocationSelf<SplitBoosterLocation>().ItemIndex = index;
        return origin;
    }
}
