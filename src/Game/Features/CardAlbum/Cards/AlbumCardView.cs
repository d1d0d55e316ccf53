/*
 * Shows one album card with its frame, stars, name and back, and animates it. ShowCard has to come
 * first: it stores the card, picks the sprites and brings the view back to its front without
 * badges. ShowNewBadge, FlipOver and TurnIntoStars then build on that state, and FlipOver leaves
 * it to the caller which side appears.
 */
namespace RibbonRoom;

/// <summary>A card of the album. A missing card shows its name, but not its picture.</summary>
public sealed class AlbumCardView : Component
{
    /// <summary>
    /// The time for each of the two halves, so a whole flip takes 0.28 seconds.
    /// </summary>
    private const float HalfFlipSeconds = 0.14f;

    public ComposedCardPicture CardArt = null!;
    public Picture Frame = null!;
    public Picture MissingCardPicture = null!;
    public Picture NamePlate = null!;
    public Label NameText = null!;
    public List<Picture> Stars = [];
    public Node NewBadge = null!;
    public Picture CardBackPicture = null!;
    public Node FrontSide = null!;
    public Button CardButton = null!;

    /// <summary>The stars that the player gets for a duplicate.</summary>
    public Node StarsForDuplicate = null!;
    public Label StarsForDuplicateText = null!;

    /// <summary>
    /// Null until ShowCard has run; TurnIntoStars reads the star count from it.
    /// </summary>
    public AlbumCard Card { get; private set; } = null!;

    public void ShowCard(CardAlbum album, AlbumCard card, bool isMissing = false)
    {
        Card = card;
        var page = album.Content.GetPageTheme(card.PageId);
        // Completes the sprite names: a golden card uses "cards/frame-gold", others "cards/frame".
        string kind = card.IsGolden ? "-gold" : "";
        CardArt.Node.SetActive(!isMissing);
        // Card IDs count from 1 and the list from 0, so card 1 uses entry 0. A missing card keeps
        // its old picture parts, which are hidden.
        if (!isMissing)
            CardArt.ShowPictureParts(page.Backdrop, page.Cards[card.ID - 1]);
        MissingCardPicture.Node.SetActive(isMissing);
        MissingCardPicture.Sprite = Sprite.Get($"cards/secret{kind}");
        Frame.Sprite = Sprite.Get($"cards/frame{kind}");
        CardBackPicture.Sprite = Sprite.Get($"cards/back{kind}");
        NamePlate.Color = isMissing ? Color.Parse("#CDB4BF") : Color.Parse(page.Color);
        NameText.Text = album.GetAlbumText($"key_category_{card.PageId}_card_{card.ID}");
        ShowStars(card.StarCount, isMissing ? "cards/star-empty" : "star");
        // Clears what an earlier card may have left behind, so the same view can be used again.
        NewBadge.SetActive(false);
        StarsForDuplicate.SetActive(false);
        ShowFront();
    }

    private void ShowStars(int starCount, string spriteName)
    {
        foreach (var (i, star) in Stars.Index())
        {
            // With 3 stars and 5 pictures, indexes 0 to 2 are shown and the others hidden. The
            // number of pictures is the upper limit.
            star.Node.SetActive(i < starCount);
            star.Sprite = Sprite.Get(spriteName);
        }
    }

    public void ShowFront()
    {
        FrontSide.SetActive(true);
        CardBackPicture.Node.SetActive(false);
    }

    public void ShowBack(Sprite? backSprite = null)
    {
        FrontSide.SetActive(false);
        CardBackPicture.Node.SetActive(true);
        // Without an argument, the back that ShowCard chose, or the last one passed in, stays.
        CardBackPicture.Sprite = backSprite ?? CardBackPicture.Sprite;
    }

    public void ShowNewBadge(float delaySeconds = 0)
    {
        NewBadge.SetActive(true);
        // Keeps the badge invisible while the delay runs.
        NewBadge.SetScale(0);
        AnimationPreset.GetByName("CardStamp").StartAnimation(NewBadge).SetDelay(delaySeconds);
    }

    /// <summary>Turns the card over. Plays no sound, because many cards may turn at the same time.</summary>
    public async Task FlipOver(Action showOtherSide)
    {
        // Narrows the card to a width of 0 while it grows by 6 percent in height.
        await Node.ScaleTo(new Vector2(0, Node.Scale.Y * 1.06f), HalfFlipSeconds).SetEase(Ease.InSine).WaitForEnd(DestroyToken);
        // Called while the card has no width, so the change of sides cannot be seen.
        showOtherSide();
        // Takes back the growth: a scale of 1 went to 1.06 and returns to 1. The width was lost at
        // 0, so it is restored from the height, which requires a card that is scaled evenly.
        float height = Node.Scale.Y / 1.06f;
        await Node.ScaleTo(new Vector2(height), HalfFlipSeconds).SetEase(Ease.OutSine).WaitForEnd(DestroyToken);
    }

    /// <summary>Replaces a duplicate by the stars that the player gets for it.</summary>
    public async Task TurnIntoStars()
    {
        await FrontSide.ScaleTo(0, 0.22f).SetEase(Ease.InBack).WaitForEnd(DestroyToken);
        VisualEffects.Play("StarShower", Node.WorldPosition, Node);
        // A duplicate is worth as many stars as the card shows: 3 stars give "+3".
        StarsForDuplicateText.Text = $"+{Card.StarCount}";
        StarsForDuplicate.SetActive(true);
        // Set before the animation, so that the stars grow from nothing instead of appearing at
        // full size first.
        StarsForDuplicate.SetScale(0);
        await StarsForDuplicate.ScaleTo(1, 0.3f).SetEase(Ease.OutBack).WaitForEnd(DestroyToken);
    }
}
