namespace RibbonRoom;

/// <summary>
/// Says what players would have without a member of the content: <c>[Needed("it has no price")]</c>. <c>./dev content</c> names it where
/// it is missing, empty or below 1.
/// </summary>
/// <remarks>The game never asks: it plays on with what there is.</remarks>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class RequiredContentAttribute(string consequenceIfMissing) : Attribute
{
    public string ConsequenceIfMissing { get; } = consequenceIfMissing;
}
