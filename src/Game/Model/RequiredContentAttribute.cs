namespace RibbonRoom;

/// <summary>
/// Describes what players would miss if this member of the content had no value: <c>[RequiredContent("the item has no price")]</c>. <c>./dev
/// content</c> reports members that are missing, empty or below 1.
/// </summary>
/// <remarks>The game itself does not use this attribute, and works with incomplete content.</remarks>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class RequiredContentAttribute(string consequenceIfMissing) : Attribute
{
    public string ConsequenceIfMissing { get; } = consequenceIfMissing;
}
