/*
 * Draws one card, face or back, and animates its turn, its badge and its change into stars. Show
 * must come first: it sets Card, which TurnIntoStars reads, hides the badge and the double's
 * stars, and puts the face in front. ShowNew, ShowBack and TurnIntoStars then alter that state, so
 * a later Show hides the badge and stars again.
 */
namespace RibbonRoom;

/// <summary>A card. One that the player lacks keeps its secret, but not its name.</summary>
public sealed class CardCollectionCardIcon : Component
{
    private const float TurnSeconds = 0.14f;

    public CardPicture Art = null!;
    public Picture Frame = null!;
    public Picture Secret = null!;
    public Picture Plate = null!;
    public Label NameText = null!;
    public List<Picture> Stars = [];
    public Node NewBadge = null!;
    public Picture Back = null!;
    public Node Face = null!;
    public Button CardButton = null!;

    /// <summary>The stars that a double turns into.</summary>
    public Node DupeStars = null!;
    public Label DupeText = null!;

    public CardCollectionCardViewInfo Card { get; private set; } = null!;

    /// <summary>
    /// The caller decides on isSecret; it is not derived from the card. The album page passes true
    /// for a card that is not taken.
    /// </summary>
    public void Show(CardCollectionHandler album, CardCollectionCardViewInfo card, bool isSecret = false)
    {
        Card = card;
        var page = album.Content.PageOf(card.CategoryID);
        string kind = card.IsGolden ? "-gold" : "";
        Art.Node.SetActive(!isSecret);
        // Card IDs count from 1 while the list starts at 0, so card 1 takes Cards[0]. A secret
        // card's art is not composed at all.
        if (!isSecret)
            Art.Show(page.Backdrop, page.Cards[card.ID - 1]);
        Secret.Node.SetActive(isSecret);
        Secret.Sprite = Sprite.Get($"cards/secret{kind}");
        Frame.Sprite = Sprite.Get($"cards/frame{kind}");
        Back.Sprite = Sprite.Get($"cards/back{kind}");
        Plate.Color = isSecret ? Color.Parse("#CDB4BF") : Color.Parse(page.Color);
        NameText.Text = album.Text($"key_category_{card.CategoryID}_card_{card.ID}");
        foreach (var (i, star) in Stars.Index())
        {
            // A card with 3 stars shows the nodes 0 to 2 and hides the rest.
            star.Node.SetActive(i < card.StarCount);
            star.Sprite = Sprite.Get(isSecret ? "cards/star-empty" : "star");
        }
        NewBadge.SetActive(false);
        DupeStars.SetActive(false);
        ShowFace();
    }

    public void ShowFace()
    {
        Face.SetActive(true);
        Back.Node.SetActive(false);
    }

    public void ShowBack(Sprite? back = null)
    {
        Face.SetActive(false);
        Back.Node.SetActive(true);
        // Without an argument the sprite chosen by Show stays; a given one remains until the next
        // Show or another ShowBack with a sprite.
        Back.Sprite = back ?? Back.Sprite;
    }

    /// <summary>Stamps the badge on.</summary>
    public void ShowNew(float delay = 0)
    {
        NewBadge.SetActive(true);
        // Keeps the badge invisible until the delayed stamp animation begins.
        NewBadge.SetScale(0);
        AnimationLoop.Named("CardStamp").StartAnim(NewBadge).Delay(delay);
    }

    /// <summary>Turns edge-on, changes, and turns on to the front or the back. Silent: of many cards that turn together one sound is heard.</summary>
    public async Task Turn(Action change)
    {
        // The width shrinks to 0 while the height grows by 6 percent, from 1 to 1.06. The change
        // runs only after this, when the card has no width and the swap can't be seen.
        await Node.ScaleTo(new Vector2(0, Node.Scale.Y * 1.06f), TurnSeconds).With(Ease.InSine).Wait(Life);
        change();
        // Undoes the growth, 1.06 / 1.06 = 1, and the result serves for width and height alike. A
        // second Turn must wait for the first to end, or it would take a half-grown height as its
        // start.
        float height = Node.Scale.Y / 1.06f;
        await Node.ScaleTo(new Vector2(height), TurnSeconds).With(Ease.OutSine).Wait(Life);
    }

    /// <summary>A double is worth as many stars as it shows.</summary>
    public async Task TurnIntoStars()
    {
        // The face has to be gone before the stars appear, hence the wait. A double with 4 stars
        // then reads "+4".
        await Face.ScaleTo(0, 0.22f).With(Ease.InBack).Wait(Life);
        Effects.Play("StarShower", Node.WorldPosition, Node);
        DupeText.Text = $"+{Card.StarCount}";
        DupeStars.SetActive(true);
        DupeStars.SetScale(0);
        await DupeStars.ScaleTo(1, 0.3f).With(Ease.OutBack).Wait(Life);
    }
}
