namespace RibbonRoom;

/// <summary>Describes, for reports, the offer in which a package was sold.</summary>
/// <param name="Type">The kind of offer.</param>
/// <param name="Coating">The theme of the offer.</param>
/// <param name="Content">The currencies and boosters in the package.</param>
/// <param name="OtherContent">The items in the package.</param>
/// <param name="AllPrices">The prices of all choices, if the player could choose between several packages.</param>
public sealed record OfferReportValues(
    string Type,
    string Coating,
    string? Content = null,
    string? OtherContent = null,
    string? AllPrices = null
);
