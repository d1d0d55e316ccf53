namespace RibbonRoom;

/// <summary>A placeholder for a locked shop section, which shows the level that unlocks it.</summary>
public sealed class LockedShopSection : Component
{
    public Label Title = null!,
        LevelText = null!,
        TeaserText = null!;
    public Picture Image = null!;

    public void Initialize(string titleKey, string picture, int level)
    {
        Title.Text = Localizer.GetText(titleKey);
        TeaserText.Text = Localizer.GetText($"{titleKey}_teaser");
        LevelText.Text = Localizer.GetText("key_shop_opens_at", level);
        Image.Sprite = Sprite.Get(picture);
    }
}
