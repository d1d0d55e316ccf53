namespace RibbonRoom;

/// <summary>Stands where a section will be, and says from which level.</summary>
public sealed class LockedShopSection : Component
{
    public Label Title = null!,
        LevelText = null!,
        Promise = null!;
    public Picture Image = null!;

    public void Initialize(string titleKey, string picture, int level)
    {
        Title.Text = Localizer.Text(titleKey);
        Promise.Text = Localizer.Text($"{titleKey}_teaser");
        LevelText.Text = Localizer.Text("key_shop_opens_at", level);
        Image.Sprite = Sprite.Get(picture);
    }
}
