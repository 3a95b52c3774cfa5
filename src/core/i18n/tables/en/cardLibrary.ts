export const cardLibrary = {
  dataMissingSupportBody:
    "Hello,\n\nI can't add this card because some of its details are missing.\n\nCard: {{cardId}}\nTime: {{timestamp}}",
};
