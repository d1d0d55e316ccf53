namespace RibbonRoom;

// The ways off the board. What is sold, served or poured in leaves the record first, and its object when it has flown away.
public partial class BoardController
{
    /// <param name="isStored">It goes into the bag.</param>
    public void DestroyItem(ItemController item, bool isStored = false)
    {
        EventBus<BoardEvent.BoardItemRemoved>.Raise(new(item, isStored, IsItemSell: false));
        DestroyItemAt(item.Entity.BoardIndex);
        LightDoneableCells();
    }

    /// <param name="keepsSelection">Something else takes its place at once.</param>
    public void DestroyItemAt(Coordinate boardIndex, bool keepsSelection = false)
    {
        if (GetPosition(boardIndex) is { } position)
            Empty(position, keepsSelection);
        FinishRemoval();
    }

    public void Empty(BoardPosition position, bool keepsSelection = false)
    {
        if (position.Item is { } item)
            Recycle(item);
        position.Clear();
        if (keepsSelection || SelectedPosition != position)
            return;
        InfoAreaController?.Select(null);
        ForgetSelection();
    }

    /// <summary>Ends a sale, whose cell the sell button has cleared already.</summary>
    public void DestroyItemViaSell(ItemController item)
    {
        EventBus<BoardEvent.BoardItemRemoved>.Raise(new(item, IsStored: false, IsItemSell: true));
        Recycle(item);
        // What lands there next was not chosen by anyone.
        if (SelectedPosition is { Item: null })
            ForgetSelection();
        FinishRemoval();
        LightDoneableCells();
    }

    /// <summary>Takes all such items off at once, with nothing in return.</summary>
    public void Sweep(Func<ItemController, bool> goes)
    {
        foreach (var item in Items.Where(goes).ToList())
            DestroyItemAt(item.Entity.BoardIndex);
        LightDoneableCells();
    }

    private void Recycle(ItemController item)
    {
        _spawnerList.Remove(item);
        item.DestroyItem();
    }

    private void FinishRemoval()
    {
        Save();
        EventBus<BoardEvent.BoardItemRemoveFinished>.Raise(new());
    }
}
