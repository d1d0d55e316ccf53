namespace RibbonRoom;

/// <summary>The position, size and rotation of a card from an opened pack.</summary>
/// <param name="Row">The row, counted from the top.</param>
/// <param name="FlightTiltDegrees">
/// The angle of the card while it moves to its place. The cards of a row form a fan during this movement.
/// </param>
public readonly record struct CardPlacement(int Row, Vector2 Position, float Scale, float LandedTiltDegrees, float FlightTiltDegrees);

/// <summary>Arranges the cards of a pack in rows, and times their animation.</summary>
public static class OpenedCardPackLayout
{
    public const float CardRisingSeconds = 0.3f,
        CardLandingSeconds = 0.34f,
        SecondsBetweenCardRows = 0.14f;
    private const float CardSpacing = 330,
        RowSpacing = 436,
        FlightTiltDegreesPerCard = 11,
        LandedTiltDegreesPerCard = 1.6f,
        CardAreaCenterY = 150;

    public static float GetDealingSeconds(int cardCount) =>
        CardRisingSeconds + CardLandingSeconds + SecondsBetweenCardRows * (GetCardCountsPerRow(cardCount).Length - 1);

    public static List<CardPlacement> GetCardPlacements(int cardCount)
    {
        int[] cardCountPerRow = GetCardCountsPerRow(cardCount);
        float scale = GetCardScale(rowCount: cardCountPerRow.Length, largestCardCountInRow: cardCountPerRow.Max());
        List<CardPlacement> placements = [];
        foreach (var (row, cardsInRow) in cardCountPerRow.Index())
            for (int i = 0; i < cardsInRow; i++)
            {
                float columnsFromCenter = i - (cardsInRow - 1) / 2f;
                float rowsFromCenter = row - (cardCountPerRow.Length - 1) / 2f;
                var position = new Vector2(columnsFromCenter * CardSpacing * scale, CardAreaCenterY - rowsFromCenter * RowSpacing * scale);
                placements.Add(
                    new(
                        row,
                        position,
                        scale,
                        LandedTiltDegrees: -columnsFromCenter * LandedTiltDegreesPerCard,
                        FlightTiltDegrees: columnsFromCenter * FlightTiltDegreesPerCard
                    )
                );
            }
        return placements;
    }

    private static float GetCardScale(int rowCount, int largestCardCountInRow) =>
        (largestCardCountInRow, rowCount) switch
        {
            (1, _) => 1.8f,
            (2, _) => 1.45f,
            (_, <= 2) => 1.1f,
            _ => 0.98f,
        };

    private static int[] GetCardCountsPerRow(int cardCount) =>
        cardCount switch
        {
            <= 3 => [cardCount],
            4 => [2, 2],
            5 => [3, 2],
            6 => [3, 3],
            7 => [2, 3, 2],
            8 => [3, 2, 3],
            _ => [.. Enumerable.Range(0, cardCount).Chunk(3).Select(row => row.Length)],
        };
}
