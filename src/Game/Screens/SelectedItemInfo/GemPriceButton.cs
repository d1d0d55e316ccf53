namespace RibbonRoom;

/// <summary>A button for an action that costs gems. The action is free during the tutorial that explains it.</summary>
public class GemPriceButton : SelectedItemActionButton
{
    public Node GemIcon = null!;
    public Label PriceText = null!;
    public Label FreeText = null!;

    private int? _shownPrice;

    /// <summary>Shows "Free" for a price of 0.</summary>
    public void ShowGemPrice(int gems)
    {
        SetPriceVisible(gems > 0);
        if (_shownPrice == gems)
            return;
        _shownPrice = gems;
        PriceText.Text = NumberFormatter.Format(gems);
    }

    private void SetPriceVisible(bool isVisible)
    {
        GemIcon.SetActive(isVisible);
        PriceText.Node.SetActive(isVisible);
        FreeText.Node.SetActive(!isVisible);
    }
}
