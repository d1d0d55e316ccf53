/*
 * Checks the card layout for packs of 1 to 13 cards: a rectangle is rebuilt from the placement of
 * each card, then tested against the screen's width and the other cards.
 */
namespace Tests.CardAlbumTests;

public class OpenedCardPackLayoutTests
{
    [Fact]
    public void TheCardsOfAPackNeverOverlapAndFitTheWidthOfTheScreen()
    {
        const int MoreCardsThanAnyPackHas = 14;
        var unscaledCardSize = new Vector2(300, 400);
        for (var count = 1; count < MoreCardsThanAnyPackHas; count++)
        {
            var cards = OpenedCardPackLayout
                .GetCardPlacements(count)
                .ConvertAll(card => new Rect(card.Position - unscaledCardSize * card.Scale / 2, unscaledCardSize * card.Scale));
            Assert.Equal(count, cards.Count);
            // X is measured from the middle of the screen, so half its width is the limit.
            Assert.DoesNotContain(cards, card => MathF.Abs(card.Center.X) + card.Width / 2 > Screen.Size.X / 2);
            Assert.DoesNotContain(cards, card => cards.Exists(other => other != card && other.Overlaps(card)));
        }
    }
}
