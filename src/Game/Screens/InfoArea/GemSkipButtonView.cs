namespace RibbonRoom;

/// <summary>A button whose action costs gems, or nothing while it is being taught.</summary>
public class GemSkipButtonView : InfoAreaButtonBaseView
{
    public Node GemIcon = null!;
    public Label SkipText = null!;
    public Label FreeText = null!;

    private int? _price;

    public void SetPrice(int gems)
    {
        ShowPrice(gems > 0);
        if (_price == gems)
            return;
        _price = gems;
        SkipText.Text = gems.ToString();
    }

    public void SetFree() => ShowPrice(false);

    private void ShowPrice(bool show)
    {
        GemIcon.SetActive(show);
        SkipText.Node.SetActive(show);
        FreeText.Node.SetActive(!show);
    }
}
